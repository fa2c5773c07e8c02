#pragma once

#include <string>
#include <string_view>

// Returns the text as a string literal for JavaScript. Escapes double quotes, backslashes and control characters.
std::string toScriptLiteral(std::string_view text);
// Returns the version as a number for JavaScript, because pages expect one. A version such as "2.4.1" is not a number,
// so it is returned as a string literal.
std::string versionToScriptLiteral(std::string_view version);
