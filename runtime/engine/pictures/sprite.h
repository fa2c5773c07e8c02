#pragma once

#include <optional>
#include <string_view>

#include "engine/pictures/sheet_frame.h"
#include "engine/scene/node.h"

// Shows a picture, stretched to the size of the sprite. A sprite that is created with a picture has the size of the
// picture at first.
namespace engine {

class Sprite : public Node {
public:
    // Creates an empty sprite without a size.
    Sprite();

    // Returns a sprite with the picture from this file. If the file cannot be loaded, the result depends on its path:
    // - Asset: returns an empty sprite of size 1 x 1, so that callers need no null check and can divide by the size.
    // - Absolute path: returns null.
    static Ref<Sprite> fromFile(std::string_view file);
    // Returns null if there is no such frame.
    static Ref<Sprite> fromFrame(std::string_view name);
    static Ref<Sprite> fromFrame(Ref<SheetFrame> frame);
    static Ref<Sprite> fromTexture(Ref<Texture> texture);

    // Shows the whole frame, and sets the sprite's size to that of the frame. Does nothing if the frame does not exist.
    void setFrame(std::string_view name);
    virtual void setFrame(Ref<SheetFrame> frame);
    // Shows the whole texture, stretched to the current size of the sprite.
    void setTexture(Ref<Texture> texture);
    // Shows a part of the texture, and sets the sprite's size to that of the part. The part is in points from the top
    // left.
    void setTextureRect(const Rect& rect);

    const Ref<Texture>& texture() const { return texture_; }
    // Returns the name of the frame or file that is shown, or "" if there is none.
    std::string_view pictureName() const;
    Rect textureRect() const;
    // Returns textureRect() as it is drawn: for a flipped sprite it starts at the right side and has a negative width.
    Rect drawnTextureRect() const;

    // Mirrors the picture horizontally. This does not change the scale and does not mirror the children.
    void setFlippedX(bool flipped) { flippedX_ = flipped; }
    bool isFlippedX() const { return flippedX_; }

    void draw(Canvas& canvas) const override;

protected:
    // Creates a sprite of the class `Kind`. Returns null if initialize() returns false.
    template <typename Kind, typename Picture>
    static Ref<Kind> createSprite(const Picture& picture) {
        auto sprite = create<Kind>();
        return sprite->initialize(picture) ? sprite : nullptr;
    }

private:
    // Sets the picture. Returns false if createSprite() must return null.
    bool initialize(std::string_view file);
    bool initialize(const Ref<SheetFrame>& frame);
    bool initialize(const Ref<Texture>& texture);
    void show(Ref<Texture> texture, const Rect& part);

    Ref<Texture> texture_;
    Ref<SheetFrame> frame_;
    // Not set when the whole texture is shown.
    std::optional<Rect> textureRect_;
    bool flippedX_ = false;
};

}  // namespace engine
