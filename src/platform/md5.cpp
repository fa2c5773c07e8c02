#include "platform/md5.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <ostream>

#include "platform/hex_text.h"

namespace quobi {
namespace {

constexpr std::size_t kBlock = 64;

std::uint32_t decode(const unsigned char* bytes) {
    return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<std::uint32_t>(bytes[3]) << 24;
}

void encode(std::uint64_t number, unsigned char* bytes, int count) {
    for (int i = 0; i < count; ++i) bytes[i] = static_cast<unsigned char>(number >> (8 * i));
}

// The RFC derives its constants from the sine.
const std::array<std::uint32_t, 64>& sines() {
    static const auto table = [] {
        std::array<std::uint32_t, 64> values;
        for (int i = 0; i < 64; ++i) values[i] = static_cast<std::uint32_t>(std::abs(std::sin(i + 1.0)) * 4294967296.0);
        return values;
    }();
    return table;
}

}  // namespace

MD5::MD5(std::string_view text) {
    init();
    update(text.data(), text.size());
    finalize();
}

void MD5::init() {
    finalized_ = false;
    bits_ = 0;
    state_ = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
}

void MD5::update(const char* input, std::size_t length) {
    update(reinterpret_cast<const unsigned char*>(input), length);
}

void MD5::update(const unsigned char* input, std::size_t length) {
    std::size_t filled = bits_ / 8 % kBlock;
    bits_ += std::uint64_t{length} * 8;
    if (filled + length >= kBlock && filled > 0) {
        const std::size_t missing = kBlock - filled;
        std::copy_n(input, missing, buffer_.begin() + filled);
        transform(buffer_.data());
        input += missing;
        length -= missing;
        filled = 0;
    }
    for (; length >= kBlock; input += kBlock, length -= kBlock) transform(input);
    std::copy_n(input, length, buffer_.begin() + filled);
}

void MD5::finalize() {
    if (finalized_) return;
    static constexpr std::array<unsigned char, kBlock> padding{0x80};
    std::array<unsigned char, 8> count;
    encode(bits_, count.data(), 8);
    const std::size_t filled = bits_ / 8 % kBlock;
    update(padding.data(), filled < 56 ? 56 - filled : 120 - filled);
    update(count.data(), count.size());
    for (int i = 0; i < 4; ++i) encode(state_[i], digest_.data() + 4 * i, 4);
    buffer_.fill(0);
    bits_ = 0;
    finalized_ = true;
}

std::string MD5::hexdigest() const { return finalized_ ? hexText(digest_) : std::string(); }

void MD5::transform(const unsigned char* block) {
    static constexpr int shifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    const auto& sine = sines();
    std::array<std::uint32_t, 16> words;
    for (int i = 0; i < 16; ++i) words[i] = decode(block + 4 * i);

    auto [a, b, c, d] = state_;
    for (int i = 0; i < 64; ++i) {
        std::uint32_t mixed;
        int word;
        switch (i / 16) {
            case 0:
                mixed = (b & c) | (~b & d);
                word = i;
                break;
            case 1:
                mixed = (b & d) | (c & ~d);
                word = (5 * i + 1) % 16;
                break;
            case 2:
                mixed = b ^ c ^ d;
                word = (3 * i + 5) % 16;
                break;
            default:
                mixed = c ^ (b | ~d);
                word = 7 * i % 16;
                break;
        }
        const std::uint32_t sum = a + mixed + sine[i] + words[word];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, shifts[i / 16][i % 4]);
    }
    state_ = {state_[0] + a, state_[1] + b, state_[2] + c, state_[3] + d};
}

std::ostream& operator<<(std::ostream& out, const MD5& digest) { return out << digest.hexdigest(); }

}  // namespace quobi
