#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace quobi {

// The digest of RFC 3174, with the RFC's own names and codes: 0 success, 1 no context or bytes, or a message
// too long, 3 input after the result was taken. A context that has failed keeps its code.
struct SHA1Context {
    std::array<std::uint32_t, 5> hash;
    std::uint64_t bits;
    std::uint16_t index;  // into the block
    std::array<unsigned char, 64> block;
    bool computed;
    int corrupted;
};

int SHA1Reset(SHA1Context* context);
int SHA1Input(SHA1Context* context, const unsigned char* bytes, unsigned length);
// Appends 40 hexadecimal characters, at every call.
int SHA1Result(SHA1Context* context, std::string& out);

void SHA1PadMessage(SHA1Context* context);
void SHA1ProcessMessageBlock(SHA1Context* context);

}  // namespace quobi
