#include "widgets/kit/fitted_text.h"

#include "widgets/kit/building.h"

namespace {

constexpr int kSmallestFont = 14;

}  // namespace

void setFittedText(QuobiLabel& label, const std::string& text, int fontSize, engine::Size box) {
    label.setMaxLineWidth(box.width);
    label.setLocalFontSize(fontSize);
    label.setString(text);
    const auto fitsIn = [&](int size) {
        label.setLocalFontSize(size);
        return label.height() <= box.height;
    };
    // Finds the largest font size that fits. Uses a binary search, because each tried size requires a slow layout of
    // the text.
    if (!fitsIn(fontSize) && fitsIn(kSmallestFont)) {
        int fitting = kSmallestFont;
        for (int tooLarge = fontSize; tooLarge - fitting > 1;) {
            const int middle = (fitting + tooLarge) / 2;
            (fitsIn(middle) ? fitting : tooLarge) = middle;
        }
        label.setLocalFontSize(fitting);
    }
    // Even the smallest font may not fit, if a word is longer than a line or the text is very long. Scales the label
    // down in this case.
    label.setScale(1);
    if (label.width() > box.width || label.height() > box.height) fitInto(label, box);
}
