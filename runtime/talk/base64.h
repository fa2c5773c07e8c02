#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace talk_base {

// RFC 4648 with "=" at the end, on one line.
std::string Base64Encode(std::string_view bytes);

// White space is skipped. Nothing when the text is no Base64, or was cut off.
std::optional<std::string> Base64Decode(std::string_view text);

}  // namespace talk_base
