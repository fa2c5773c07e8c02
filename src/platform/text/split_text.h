#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quobi {

// Splits the text at each separator. Empty parts are included, so there is always one more part than there are
// separators.
inline std::vector<std::string> splitText(std::string_view text, std::string_view separator) {
    std::vector<std::string> parts;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size())) {
        parts.emplace_back(text.substr(0, end));
    }
    parts.emplace_back(text);
    return parts;
}

}  // namespace quobi
