#include "widgets/web/web_texts.h"

#include "platform/text/hex_text.h"
#include "platform/text/lower_case.h"

std::string secureHostOf(std::string_view address) {
    constexpr std::string_view kSecure = "https://";
    std::string text = quobi::lowerCase(std::string(address));
    if (!text.starts_with(kSecure)) return "";
    text.erase(0, kSecure.size());
    // Browsers take a backslash for a slash, and what stands before an @ is a user, however much it looks like a host.
    text = text.substr(0, text.find_first_of("/\\?#"));
    text.erase(0, text.rfind('@') + 1);
    return text.substr(0, text.find(':'));
}

std::string scriptLiteral(std::string_view text) {
    constexpr std::string_view kLineSeparator = "\u2028";
    constexpr std::string_view kParagraphSeparator = "\u2029";
    std::string literal = "\"";
    while (!text.empty()) {
        const char letter = text.front();
        std::size_t length = 1;
        if (text.starts_with(kLineSeparator) || text.starts_with(kParagraphSeparator)) {
            literal += text.starts_with(kLineSeparator) ? "\\u2028" : "\\u2029";
            length = kLineSeparator.size();
        } else if (static_cast<unsigned char>(letter) < ' ') {
            literal += "\\u00" + quobi::hexText(text.substr(0, 1));
        } else {
            if (letter == '"' || letter == '\\') literal += '\\';
            literal += letter;
        }
        text.remove_prefix(length);
    }
    return literal + '"';
}
