#pragma once

#include <string_view>

#include "engine/frame.h"
#include "engine/node.h"

// A picture on the screen, as large as the picture unless said otherwise.
namespace engine {

class Sprite : public Node {
public:
    // Shows nothing and has no size yet.
    Sprite();

    // A shipped file that is missing gives an empty sprite of 1 x 1, since callers read sizes at once; a
    // missing absolute path gives null.
    static Ref<Sprite> fromFile(std::string_view file);
    // Null when there is no such frame.
    static Ref<Sprite> fromFrame(std::string_view name);
    static Ref<Sprite> fromFrame(Ref<Frame> frame);
    static Ref<Sprite> fromTexture(Ref<Texture> texture);

    // The whole picture in its own size. A missing one changes nothing.
    void setFile(std::string_view file);
    void setFrame(std::string_view name);
    virtual void setFrame(Ref<Frame> frame);
    // Fills the present size with the whole picture.
    void setTexture(Ref<Texture> texture);
    // In points of the texture, from its top left; the sprite takes that size.
    void setTextureRect(const Rect& part);

    const Ref<Texture>& texture() const { return texture_; }
    const Rect& textureRect() const { return part_; }

    // Apart from scale, and not for children.
    void setFlippedX(bool flipped) { flippedX_ = flipped; }
    void setFlippedY(bool flipped) { flippedY_ = flipped; }
    bool isFlippedX() const { return flippedX_; }
    bool isFlippedY() const { return flippedY_; }

    void draw(Canvas& canvas) const override;

private:
    Ref<Texture> texture_;
    Rect part_;
    bool flippedX_ = false;
    bool flippedY_ = false;
};

}  // namespace engine
