#pragma once

#include <memory>
#include <string>

#include "engine/scene/node.h"

// Text in UTF-8. Size and lines are right after any setter, also hidden, off the stage or without a window,
// and do not depend on the window's size: it measures in design points and draws in window pixels.
//
// For the drawing, letters go into textures that all labels share (Texture::write from `draw`), at
// Canvas::pixelsPerPoint, so neighbouring labels are drawn together.
namespace engine {

enum class Align { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

class Label : public Node {
public:
    // A font is a file such as "fonts/Lato-Bold.ttf"; without one the system's default is used. The size is
    // the height of the em in points.
    explicit Label(std::string text = {}, const std::string& fontFile = {}, float fontSize = 24);
    ~Label() override;

    // Read back exactly as set.
    virtual void setString(const std::string& text);
    const std::string& string() const;

    // False when the file is missing or no font; the label then keeps its font.
    bool setFont(const std::string& file, float size);
    // A family or a font file. Setting either selects the system font at once. Without a name it is the last
    // font file, else the default sans serif.
    void setSystemFont(const std::string& name);
    void setSystemFontSize(float size);
    bool usesSystemFont() const;
    float fontSize() const;

    // Multiplied by the node's colour and opacity. Colour emoji keep their colours.
    void setTextColor(Color color);

    // A side of 0 is free: the text gives it. Setting the content size is the same.
    void setBox(Size box);
    void setMaxLineWidth(float width);  // 0 = none
    // Without either width, the one line is cut off here and ends in dots. 0 = never.
    void setCutOff(float width);
    void setAlignment(Align across, VerticalAlign up = VerticalAlign::Top);
    // Words longer than a line are then broken; otherwise they stick out.
    void setBreaksInsideWords(bool breaks);

    void setContentSize(Size size) override { setBox(size); }
    Size contentSize() const override;
    int lineCount() const;
    float lineHeight() const;
    // Of a text in one line: how far from its start a caret stands that writes at this byte.
    float caretPosition(std::size_t byte) const;

    void draw(Canvas& canvas) const override;
    std::uint64_t look() const override;

private:
    struct Text;
    std::unique_ptr<Text> text_;
};

}  // namespace engine
