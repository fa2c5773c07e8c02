/*
 * Converts bytes, numbers and text, and reads and replaces whole files. The functions share no
 * state, and the two that decode or parse input return an empty or zero value for bad input
 * instead of throwing.
 */
#include "practice/text.h"

#include <openssl/evp.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdio>
#include <fstream>
#include <sstream>

namespace practice {

std::string encodeBase64(std::string_view bytes) {
    // Four letters for every three bytes begun, plus the zero byte that OpenSSL appends: 4 bytes
    // need 2 * 4 + 1 = 9. The resize then drops that zero.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size()));
    return text;
}

std::string decodeBase64(std::string_view text) {
    std::string bytes(text.size() / 4 * 3, '\0');
    const auto length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                        reinterpret_cast<const unsigned char*>(text.data()), text.size());
    // OpenSSL counts the fill characters as decoded bytes, so "TQ==" gives 3 - 2 = 1. Its error
    // value of -1 becomes an empty result.
    const auto fill = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    bytes.resize(std::max(length - fill, 0));
    return bytes;
}

std::int64_t parseNumber(std::string_view text) {
    std::int64_t number = 0;
    // The number stays 0 if the text does not start with one or the value overflows. Text after
    // the digits is ignored.
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::string withCommas(std::int64_t number) {
    auto digits = std::to_string(number);
    // Inserts from the right, so the remaining places do not shift: 1234567 gets commas at 4 and
    // then at 1.
    for (auto place = std::ssize(digits) - 3; place > 0; place -= 3) digits.insert(place, ",");
    return digits;
}

std::string toLowerCase(std::string_view text) {
    std::string lower;
    for (const unsigned char letter : text) lower += static_cast<char>(std::tolower(letter));
    return lower;
}

// The result points into the given text, which must outlive it.
std::string_view trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r";
    const auto first = text.find_first_not_of(blanks);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

// Keeps empty pieces: "a,,b" gives three, and an empty text gives one.
std::vector<std::string> split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    while (true) {
        const auto end = text.find(separator);
        pieces.emplace_back(trim(text.substr(0, end)));
        if (end == text.npos) return pieces;
        text.remove_prefix(end + 1);
    }
}

std::string fingerprint(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_sha256(), nullptr);
    std::string text;
    // Keeps only the first 8 bytes of the digest, which gives 16 hexadecimal digits.
    for (int index = 0; index < 8; ++index) {
        text += "0123456789abcdef"[digest[index] / 16];
        text += "0123456789abcdef"[digest[index] % 16];
    }
    return text;
}

std::optional<std::string> readFile(const std::string& path) {
    const std::ifstream file(path, std::ios::binary);
    if (!file) return {};
    std::ostringstream bytes;
    bytes << file.rdbuf();
    return bytes.str();
}

// The old file stays until the rename, so a failed write does not damage it. Closing first makes
// late write errors visible in the stream's state.
bool replaceFile(const std::string& path, std::string_view bytes) {
    const auto draft = path + ".new";
    std::ofstream file(draft, std::ios::binary);
    file << bytes;
    file.close();
    return file && std::rename(draft.c_str(), path.c_str()) == 0;
}

}  // namespace practice
