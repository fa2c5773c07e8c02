#pragma once

#include <string>
#include <string_view>

// Addresses and scripts, as the web view must read and write them.

// In lower case, without the port. Empty unless the address is one of https.
std::string secureHostOf(std::string_view address);

// In quotes, and with nothing in it that could end them.
std::string scriptLiteral(std::string_view text);
