#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace talk_base {

// Encodes the bytes as defined in RFC 4648, with "=" as padding and without line breaks.
std::string Base64Encode(std::string_view bytes);

// Ignores white space. Returns nullopt if the text is not valid Base64 or is incomplete.
std::optional<std::string> Base64Decode(std::string_view text);

}  // namespace talk_base
