#pragma once

#include <memory>
#include <string>

#include "engine/scene/node.h"

// Shows text in UTF-8. The size and the number of lines are correct right after each setter, even for a label that is
// hidden or not in a scene. They do not depend on the size of the window, because the text is measured in design
// points.
//
// The letters are drawn in window pixels, into textures that all labels share, so that the renderer can draw
// neighbouring labels together.
namespace engine {

enum class Align { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

class Label : public Node {
public:
    // `fontFile` is a path such as "fonts/Lato-Bold.ttf", or empty for an installed sans serif font. `fontSize` is the
    // height of the em in points.
    explicit Label(std::string text = {}, const std::string& fontFile = {}, float fontSize = 24);
    ~Label() override;

    // string() returns the text exactly as it was set.
    virtual void setString(const std::string& text);
    const std::string& string() const;

    // Returns false if the file is missing or not a font. The label then keeps its current font.
    bool setFont(const std::string& file, float size);
    // setSystemFont() selects a font by its family name or its file. If `name` is empty, the label uses the last file
    // from setFont(), or else an installed sans serif font. setSystemFontSize() selects the font of setSystemFont() in
    // another size.
    void setSystemFont(const std::string& name);
    void setSystemFontSize(float size);
    bool usesSystemFont() const;
    float fontSize() const;

    // The colour of the text is multiplied by the node's colour and opacity. Emoji keep their own colours.
    void setTextColor(Color color);

    // Sets the size of the label, like setContentSize(). If the width or the height is 0, the text determines it.
    void setBoxSize(Size size);
    void setMaxLineWidth(float width);  // 0 = no limit
    // Truncates a text that is wider than this, and ends it with an ellipsis. 0 = no limit. Has no effect if the label
    // has a width or a maximum line width.
    void setTruncationWidth(float width);
    void setAlignment(Align horizontal, VerticalAlign vertical = VerticalAlign::Top);
    // If true, words that are longer than a line are broken. Otherwise they extend beyond the end of the line.
    void setBreaksInsideWords(bool breaks);

    void setContentSize(Size size) override { setBoxSize(size); }
    Size contentSize() const override;
    int lineCount() const;
    float lineHeight() const;
    // Returns the position of a caret before the byte `byteOffset`, in points from the start of the text. Only for a
    // text in a single line.
    float caretPosition(std::size_t byteOffset) const;

    void draw(Canvas& canvas) const override;
    std::uint64_t drawingRevision() const override;

private:
    struct Text;
    std::unique_ptr<Text> text_;
};

}  // namespace engine
