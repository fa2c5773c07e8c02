#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"
#include "engine/texture.h"

// Text in letters from a picture. The font is a text file: first the picture's name and the line height,
// then a line for each letter with character, x, y, width, height and advance.
namespace engine {

class BitmapLabel : public Node {
public:
    BitmapLabel(std::string_view fontFile, std::string text);

    void setString(std::string text);
    const std::string& string() const { return text_; }

    void draw(Canvas& canvas) const override;

private:
    std::string text_;
    Ref<Texture> texture_;
};

}  // namespace engine
