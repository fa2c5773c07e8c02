#pragma once

#include <string>
#include <string_view>

namespace talk_base {

// Encodes a value for the query of a URL. ASCII letters, digits and -_.!~*'() stay unchanged. A space becomes "+".
// Every other byte becomes "%" and two upper-case hexadecimal digits.
std::string UrlEncodeString(std::string_view text);

}  // namespace talk_base
