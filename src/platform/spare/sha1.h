#pragma once

#include <string>

#include "platform/text/digest.h"

namespace quobi {

// The digest of RFC 3174, with the RFC's own names and codes: 0 success, 1 no context or bytes, 3 input after the
// result was taken. A context that has failed keeps its code.
struct SHA1Context {
    Digest digest{Digest::Kind::Sha1};
    int corrupted = 0;
};

int SHA1Reset(SHA1Context* context);
int SHA1Input(SHA1Context* context, const unsigned char* bytes, unsigned length);
// Appends 40 hexadecimal characters, at every call.
int SHA1Result(SHA1Context* context, std::string& out);

}  // namespace quobi
