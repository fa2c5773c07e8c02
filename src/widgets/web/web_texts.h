#pragma once

#include <string>
#include <string_view>

// For a script: in quotes, and with nothing in it that could end them.
std::string scriptLiteral(std::string_view text);
// Pages expect a number, which "2.4.1" is not.
std::string versionLiteral(std::string_view version);
