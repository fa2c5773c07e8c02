#pragma once

#include <string>
#include <string_view>

#include "engine/text/label.h"

// The label of all screens; `makeLabel` (building.h) is the short way to one. Plain ASCII is set in its font file,
// any other text in the system's way, which knows every script; each new text is laid out as the last one was.
class QuobiLabel : public engine::Label {
public:
    // Whether it is plain ASCII.
    static bool checkIfUTF(std::string_view text);

    QuobiLabel(std::string fontFile, int fontSize);

    void setString(const std::string& text) override;
    void setLocalFontSize(int size);

    void setAlignment(engine::Align hAlignment, engine::VerticalAlign vAlignment);
    void setLineBreakWithoutSpace(bool breaks) { setBreaksInsideWords(breaks); }

private:
    std::string fontName_;
    int fontSize_;
    engine::Size dimensions_;
    engine::Align hAlignment_ = engine::Align::Left;
    engine::VerticalAlign vAlignment_ = engine::VerticalAlign::Top;

public:  // Spare: nothing calls these.
    // Null when the text is plain ASCII and the font file is of no use. A side of 0 in `dimensions` is free.
    static engine::Ref<QuobiLabel> createLabelWithTTF(const std::string& text, const std::string& fontFile,
                                                      float fontSize, engine::Size dimensions = {},
                                                      engine::Align hAlignment = engine::Align::Left,
                                                      engine::VerticalAlign vAlignment = engine::VerticalAlign::Top);
    void setDimensions(float width, float height);
    void setWidth(float width) { setDimensions(width, dimensions_.height); }
    void setHorizontalAlignment(engine::Align hAlignment) { setAlignment(hAlignment, vAlignment_); }
    void setVerticalAlignment(engine::VerticalAlign vAlignment) { setAlignment(hAlignment_, vAlignment); }
};
