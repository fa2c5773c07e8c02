#pragma once

#include <optional>
#include <string_view>

#include "engine/pictures/frame.h"
#include "engine/scene/node.h"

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
    void setFrame(std::string_view name);
    virtual void setFrame(Ref<Frame> frame);
    // Fills the present size with the whole picture.
    void setTexture(Ref<Texture> texture);
    // In points of the texture, from its top left; the sprite takes that size.
    void setTextureRect(const Rect& part);

    const Ref<Texture>& texture() const { return texture_; }
    // Of the frame or file that it shows; empty when it shows neither.
    std::string_view pictureName() const;
    Rect textureRect() const;
    // The same as it is drawn: flipped = from the far side, with a negative width or height.
    Rect shownPart() const;

    // Apart from scale, and not for children.
    void setFlippedX(bool flipped) { flippedX_ = flipped; }
    void setFlippedY(bool flipped) { flippedY_ = flipped; }
    bool isFlippedX() const { return flippedX_; }
    bool isFlippedY() const { return flippedY_; }

    void draw(Canvas& canvas) const override;

protected:
    // A new sprite of a derived class too; null where `begin` says so.
    template <typename Kind, typename Picture>
    static Ref<Kind> showing(const Picture& picture) {
        auto sprite = create<Kind>();
        return sprite->begin(picture) ? sprite : nullptr;
    }

private:
    // For a new sprite, as `fromFile` says; false = it shall be null.
    bool begin(std::string_view file);
    bool begin(const Ref<Frame>& frame);
    bool begin(const Ref<Texture>& texture);
    void show(Ref<Texture> texture, const Rect& part);

    Ref<Texture> texture_;
    Ref<Frame> frame_;
    // None = all of it, also when another picture has come into the texture.
    std::optional<Rect> part_;
    bool flippedX_ = false;
    bool flippedY_ = false;
};

}  // namespace engine
