#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/pictures/texture.h"
#include "engine/scene/node.h"

// Text in one line of letters from a picture. The font is a text file: first the picture's name (it lies in the
// same folder) and the line height, then a line for each letter with character, x, y (from the top left), width,
// height and advance. Letters hang from the top of the line.
namespace engine {

class BitmapLabel : public Node {
public:
    BitmapLabel(std::string_view fontFile, std::string text);

    void setString(std::string text);
    const std::string& string() const { return text_; }

    void draw(Canvas& canvas) const override;

private:
    struct Letter {
        Rect part;
        float advance = 0;
    };

    std::string text_;
    Ref<Texture> texture_;
    std::map<char, Letter> letters_;
    float lineHeight_ = 0;
};

}  // namespace engine
