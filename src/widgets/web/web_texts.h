#pragma once

#include <string>
#include <string_view>

// For a script: in quotes, and with nothing in it that could end them.
std::string scriptLiteral(std::string_view text);
