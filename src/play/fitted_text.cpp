#include "play/fitted_text.h"

#include "widgets/kit/building.h"

namespace {

constexpr int kSmallestFont = 14;

}  // namespace

void setFittedText(QuobiLabel& label, const std::string& text, int fontSize, engine::Size box) {
    label.setMaxLineWidth(box.width);
    label.setLocalFontSize(fontSize);
    label.setString(text);
    while (label.height() > box.height && fontSize > kSmallestFont) label.setLocalFontSize(--fontSize);
    // What is left: a word that is longer than a line, or a text without end.
    label.setScale(1);
    if (label.width() > box.width || label.height() > box.height) fitInto(label, box);
}
