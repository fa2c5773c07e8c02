#include "widgets/kit/fitted_text.h"

#include "widgets/kit/node_helpers.h"

namespace {

constexpr int kSmallestFont = 14;

}  // namespace

void setFittedText(QuobiLabel& label, const std::string& text, int maxFontSize, engine::Size maxSize) {
    label.setMaxLineWidth(maxSize.width);
    label.setLocalFontSize(maxFontSize);
    label.setString(text);
    const auto fitsIn = [&](int size) {
        label.setLocalFontSize(size);
        return label.height() <= maxSize.height;
    };
    // Finds the largest font size that fits. Uses a binary search, because each tried size requires a slow layout of
    // the text.
    if (!fitsIn(maxFontSize) && fitsIn(kSmallestFont)) {
        int fitting = kSmallestFont;
        for (int tooLarge = maxFontSize; tooLarge - fitting > 1;) {
            const int middle = (fitting + tooLarge) / 2;
            (fitsIn(middle) ? fitting : tooLarge) = middle;
        }
        label.setLocalFontSize(fitting);
    }
    // The font size depends only on the height of the text. So a word may still be wider than a line, and a very long
    // text may be too high even in the smallest font. Scales the label down in these cases.
    label.setScale(1);
    if (label.width() > maxSize.width || label.height() > maxSize.height) fitInto(label, maxSize);
}
