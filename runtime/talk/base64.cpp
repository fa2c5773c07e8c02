/*
 * Converts between bytes and Base64 text with the block functions of OpenSSL, and adds the checks
 * and the trimming that these leave to the caller.
 */
#include "talk/base64.h"

#include <openssl/evp.h>

#include <algorithm>

namespace talk_base {

std::string Base64Encode(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // EVP_EncodeBlock adds a terminating zero.
    // Cuts off the extra zero: one byte needs a buffer of 5, and 4 characters remain.
    text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size())));
    return text;
}

std::optional<std::string> Base64Decode(std::string_view text) {
    std::string digits;
    digits.reserve(text.size());
    std::ranges::copy_if(text, std::back_inserter(digits),
                         [](char letter) { return std::string_view(" \t\r\n\v\f").find(letter) == std::string::npos; });
    // OpenSSL counts padding as decoded zero bytes, so "QQ==" first gives 3 bytes, and removing
    // the fill of 2 leaves "A".
    std::string bytes(digits.size() / 4 * 3, '\0');
    const int length =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                        reinterpret_cast<const unsigned char*>(digits.data()), static_cast<int>(digits.size()));
    // EVP_DecodeBlock accepts "=" at any position, and ignores "-" at the end of the text. Both are errors here.
    const std::size_t fill = digits.size() - (digits.find_last_not_of('=') + 1);
    // Rejects "QQ==QQ==", where the first "=" is at 2, before the final fill at 6. Empty text
    // passes and gives an empty string.
    const bool ends_with_fill = fill <= 2 && digits.find('=') >= digits.size() - fill;
    if (length != std::ssize(bytes) || !ends_with_fill) return std::nullopt;
    bytes.resize(bytes.size() - fill);
    return bytes;
}

}  // namespace talk_base
