#include "widgets/web/web_texts.h"

#include "platform/text/hex_text.h"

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
