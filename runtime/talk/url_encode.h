#pragma once

#include <string>
#include <string_view>

namespace talk_base {

// For one value in a query: letters, digits and -_.!~*'() stay, a blank becomes "+",
// every other byte "%" and two upper-case digits.
std::string UrlEncodeString(std::string_view text);

}  // namespace talk_base
