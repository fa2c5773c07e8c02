#include "platform/spare/sha1.h"

#include <bit>
#include <limits>

#include "platform/hex_text.h"

namespace quobi {

int SHA1Reset(SHA1Context* context) {
    if (!context) return 1;
    *context = {};
    context->hash = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0};
    return 0;
}

int SHA1Input(SHA1Context* context, const unsigned char* bytes, unsigned length) {
    if (length == 0) return 0;
    if (!context || !bytes) return 1;
    if (context->computed) context->corrupted = 3;
    for (; length > 0 && !context->corrupted; --length) {
        context->block[context->index++] = *bytes++;
        if (context->bits > std::numeric_limits<std::uint64_t>::max() - 8) {
            context->corrupted = 1;
            break;
        }
        context->bits += 8;
        if (context->index == 64) SHA1ProcessMessageBlock(context);
    }
    return context->corrupted;
}

int SHA1Result(SHA1Context* context, std::string& out) {
    if (!context) return 1;
    if (context->corrupted) return context->corrupted;
    if (!context->computed) {
        SHA1PadMessage(context);
        context->block.fill(0);
        context->bits = 0;
        context->computed = true;
    }
    std::array<unsigned char, 20> digest;
    for (int i = 0; i < 20; ++i) digest[i] = static_cast<unsigned char>(context->hash[i / 4] >> (24 - i % 4 * 8));
    out += hexText(digest);
    return 0;
}

void SHA1PadMessage(SHA1Context* context) {
    const auto put = [&](unsigned char byte) {
        context->block[context->index++] = byte;
        if (context->index == 64) SHA1ProcessMessageBlock(context);
    };
    put(0x80);
    while (context->index != 56) put(0);
    for (int shift = 56; shift >= 0; shift -= 8) put(static_cast<unsigned char>(context->bits >> shift));
}

void SHA1ProcessMessageBlock(SHA1Context* context) {
    std::array<std::uint32_t, 80> words{};
    for (int i = 0; i < 64; ++i) words[i / 4] = words[i / 4] << 8 | context->block[i];
    for (int i = 16; i < 80; ++i) words[i] = std::rotl(words[i - 3] ^ words[i - 8] ^ words[i - 14] ^ words[i - 16], 1);

    auto [a, b, c, d, e] = context->hash;
    for (int i = 0; i < 80; ++i) {
        std::uint32_t mixed;
        switch (i / 20) {
            case 0:
                mixed = ((b & c) | (~b & d)) + 0x5a827999;
                break;
            case 1:
                mixed = (b ^ c ^ d) + 0x6ed9eba1;
                break;
            case 2:
                mixed = ((b & c) | (b & d) | (c & d)) + 0x8f1bbcdc;
                break;
            default:
                mixed = (b ^ c ^ d) + 0xca62c1d6;
                break;
        }
        const std::uint32_t next = std::rotl(a, 5) + mixed + e + words[i];
        e = d;
        d = c;
        c = std::rotl(b, 30);
        b = a;
        a = next;
    }
    const std::array<std::uint32_t, 5> sums = {a, b, c, d, e};
    for (int i = 0; i < 5; ++i) context->hash[i] += sums[i];
    context->index = 0;
}

}  // namespace quobi
