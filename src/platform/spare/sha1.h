#pragma once

#include <string>

#include "platform/text/digest.h"

namespace quobi {

// The SHA-1 hash of RFC 3174, with the names and result codes of the RFC. 0 means success. 1 means that the context or
// the input is missing. 3 means that input was added after SHA1Result(). Later calls with this context then return 3,
// too, until SHA1Reset() is called.
struct SHA1Context {
    Digest digest{Digest::Algorithm::Sha1};
    int corrupted = 0;
};

int SHA1Reset(SHA1Context* context);
int SHA1Input(SHA1Context* context, const unsigned char* bytes, unsigned length);
// Appends the hash to `out`, as 40 hexadecimal characters.
int SHA1Result(SHA1Context* context, std::string& out);

}  // namespace quobi
