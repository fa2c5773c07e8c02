#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/pictures/texture.h"
#include "engine/scene/node.h"

// A single line of text whose letters are parts of a picture. The font is a text file. It begins with the name of the
// picture, which is in the same folder, and the line height. Then each line describes a letter: character, x, y (from
// the top left), width, height and advance. Letters are aligned with the top of the line.
namespace engine {

class BitmapLabel : public Node {
public:
    BitmapLabel(std::string_view fontFile, std::string text);

    void setString(std::string text);
    const std::string& string() const { return text_; }

    void draw(Canvas& canvas) const override;

private:
    struct Letter {
        Rect textureRect;
        float advanceWidth = 0;
    };

    std::string text_;
    Ref<Texture> texture_;
    std::map<char, Letter> letters_;
    float lineHeight_ = 0;
};

}  // namespace engine
