/*
 * Shows plain ASCII text in the label's own font file and handles other text through the system
 * font size. The file and the size are stored, so each new text makes this choice again with the
 * latest size. The alignment is stored too, so that one axis can change without the other.
 */
#include "widgets/kit/quobi_label.h"

#include <algorithm>

using namespace engine;

bool QuobiLabel::checkIfUTF(std::string_view text) {
    // The byte must be unsigned: as a signed char, a byte from 0x80 up would be negative and pass
    // the test. An empty text counts as ASCII.
    return std::all_of(text.begin(), text.end(), [](unsigned char byte) { return byte < 0x80; });
}

// The base class is initialized before the members, so it still sees the file name that is moved
// afterwards.
QuobiLabel::QuobiLabel(std::string fontFile, int fontSize)
    : Label("", fontFile, static_cast<float>(fontSize)), fontFile_(std::move(fontFile)), fontSize_(fontSize) {}

void QuobiLabel::setString(const std::string& text) {
    if (checkIfUTF(text)) {
        setFont(fontFile_, static_cast<float>(fontSize_));
    } else {
        setSystemFontSize(static_cast<float>(fontSize_));
    }
    Label::setString(text);
}

void QuobiLabel::setLocalFontSize(int size) {
    if (size == fontSize_) return;
    fontSize_ = size;
    setSystemFontSize(static_cast<float>(size));
}

void QuobiLabel::setAlignment(Align hAlignment, VerticalAlign vAlignment) {
    horizontalAlignment_ = hAlignment;
    verticalAlignment_ = vAlignment;
    Label::setAlignment(hAlignment, vAlignment);
}

Ref<QuobiLabel> QuobiLabel::createLabelWithTTF(const std::string& text, const std::string& fontFile, float fontSize,
                                               Size dimensions, Align hAlignment, VerticalAlign vAlignment) {
    auto label = create<QuobiLabel>(fontFile, static_cast<int>(fontSize));
    if (!checkIfUTF(text)) {
        label->setSystemFont(fontFile);
    } else if (!label->setFont(fontFile, fontSize)) {
        return nullptr;
    }
    label->setDimensions(dimensions.width, dimensions.height);
    label->setAlignment(hAlignment, vAlignment);
    label->setString(text);
    return label;
}

void QuobiLabel::setDimensions(float width, float height) {
    textBoxSize_ = {width, height};
    setBoxSize(textBoxSize_);
}
