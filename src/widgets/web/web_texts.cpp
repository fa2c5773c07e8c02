/*
 * Writes text as JavaScript literals for use in a script. Versions that read as plain decimal
 * numbers stay unquoted, and others become escaped strings.
 */
#include "widgets/web/web_texts.h"

#include <charconv>

#include "platform/text/hex_text.h"

std::string toScriptLiteral(std::string_view text) {
    constexpr std::string_view kLineSeparator = "\u2028";
    constexpr std::string_view kParagraphSeparator = "\u2029";
    std::string literal = "\"";
    while (!text.empty()) {
        const char letter = text.front();
        std::size_t length = 1;
        if (text.starts_with(kLineSeparator) || text.starts_with(kParagraphSeparator)) {
            literal += text.starts_with(kLineSeparator) ? "\\u2028" : "\\u2029";
            // Both separators take three bytes in UTF-8, so one length fits both.
            length = kLineSeparator.size();
        } else if (static_cast<unsigned char>(letter) < ' ') {
            literal += "\\u00" + quobi::toHex(text.substr(0, 1));
        } else {
            if (letter == '"' || letter == '\\') literal += '\\';
            literal += letter;
        }
        text.remove_prefix(length);
    }
    return literal + '"';
}

std::string versionToScriptLiteral(std::string_view version) {
    double number = 0;
    const char* const end = version.data() + version.size();
    const auto [rest, error] = std::from_chars(version.data(), end, number, std::chars_format::fixed);
    // For an empty version, the error ends the test before `back()` is called. "1." stays a string
    // because of its last character.
    const bool isNumber = error == std::errc() && rest == end && version.back() != '.';
    // A script may read a leading zero as octal, so "010" is quoted, but "0.9" remains a number.
    const bool isOctal = version.size() > 1 && version[0] == '0' && version[1] != '.';
    return isNumber && !isOctal ? std::string(version) : toScriptLiteral(version);
}
