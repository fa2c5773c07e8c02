#pragma once

#include <string>
#include <string_view>

#include "engine/text/label.h"

// The usual text label of the screens. `makeLabel` (node_helpers.h) creates one. Letters that the label's font file
// does not contain are drawn with installed fonts. A new text keeps the alignment and the line width of the label.
class QuobiLabel : public engine::Label {
public:
    // Despite its name, returns true if the text is plain ASCII.
    static bool checkIfUTF(std::string_view text);

    QuobiLabel(std::string fontFile, int fontSize);

    void setString(const std::string& text) override;
    void setLocalFontSize(int size);

    void setAlignment(engine::Align hAlignment, engine::VerticalAlign vAlignment);
    void setLineBreakWithoutSpace(bool breaks) { setBreaksInsideWords(breaks); }

private:
    std::string fontFile_;
    int fontSize_;
    engine::Size textBoxSize_;
    engine::Align horizontalAlignment_ = engine::Align::Left;
    engine::VerticalAlign verticalAlignment_ = engine::VerticalAlign::Top;

public:  // The rest of this class is unused so far, but kept for later features.
    // Returns null if `text` is plain ASCII and the font file cannot be loaded. Other text is then drawn with an
    // installed font. A width or height of 0 in `dimensions` means that the text determines it.
    static engine::Ref<QuobiLabel> createLabelWithTTF(const std::string& text, const std::string& fontFile,
                                                      float fontSize, engine::Size dimensions = {},
                                                      engine::Align hAlignment = engine::Align::Left,
                                                      engine::VerticalAlign vAlignment = engine::VerticalAlign::Top);
    void setDimensions(float width, float height);
    void setWidth(float width) { setDimensions(width, textBoxSize_.height); }
    void setHorizontalAlignment(engine::Align hAlignment) { setAlignment(hAlignment, verticalAlignment_); }
    void setVerticalAlignment(engine::VerticalAlign vAlignment) { setAlignment(horizontalAlignment_, vAlignment); }
};
