/*
 * Draws a texture, or a part of one, stretched to the size of the node. Files, sheet frames and
 * textures go through overloads of initialize() that end in show(), which stores the texture and
 * the part and resizes the sprite. An unset part stands for the whole texture. setTexture()
 * bypasses show(), so the sprite keeps its size.
 */
#include "engine/pictures/sprite.h"

#include "engine/drawing/canvas.h"
#include "engine/pictures/texture_cache.h"

namespace engine {
namespace {

Rect fullRect(const Texture& texture) { return Rect({}, texture.size()); }

}  // namespace

Sprite::Sprite() { setAnchor({0.5f, 0.5f}); }

Ref<Sprite> Sprite::fromFile(std::string_view file) { return createSprite<Sprite>(file); }
Ref<Sprite> Sprite::fromFrame(std::string_view name) { return fromFrame(findSheetFrame(name)); }
Ref<Sprite> Sprite::fromFrame(Ref<SheetFrame> frame) { return createSprite<Sprite>(frame); }
Ref<Sprite> Sprite::fromTexture(Ref<Texture> texture) { return createSprite<Sprite>(texture); }

bool Sprite::initialize(std::string_view file) {
    if (initialize(loadTexture(file))) return true;
    setContentSize({1, 1});
    // For an asset path this returns true although nothing was loaded, so createSprite() keeps the
    // 1 x 1 sprite.
    return !file.starts_with('/');
}

bool Sprite::initialize(const Ref<SheetFrame>& frame) {
    if (!frame) return false;
    frame_ = frame;
    show(frame->texture(), frame->textureRect());
    return true;
}

bool Sprite::initialize(const Ref<Texture>& texture) {
    if (texture) show(texture, fullRect(*texture));
    return texture.get();
}

void Sprite::setFrame(std::string_view name) { setFrame(findSheetFrame(name)); }

void Sprite::setFrame(Ref<SheetFrame> frame) { initialize(frame); }

void Sprite::setTexture(Ref<Texture> texture) {
    texture_ = std::move(texture);
    textureRect_.reset();
}

void Sprite::setTextureRect(const Rect& rect) { show(texture_, rect); }

void Sprite::show(Ref<Texture> texture, const Rect& part) {
    texture_ = std::move(texture);
    textureRect_ = part;
    if (texture_ && part == fullRect(*texture_)) textureRect_.reset();
    setContentSize(part.size());
}

std::string_view Sprite::pictureName() const {
    // frame_ stays set when another texture is shown, so its name counts only while its texture is
    // the current one.
    if (frame_ && frame_->texture() == texture_) return frame_->name();
    return texture_ ? texture_->file() : std::string_view();
}

Rect Sprite::textureRect() const {
    if (textureRect_) return *textureRect_;
    return texture_ ? fullRect(*texture_) : Rect();
}

void Sprite::draw(Canvas& canvas) const {
    if (!texture_) return;
    canvas.drawPicture(*texture_, Rect({}, contentSize()), drawnTextureRect(), canvas.tint());
}

Rect Sprite::drawnTextureRect() const {
    Rect part = textureRect();
    // Example: a part with x = 10 and width 30 becomes x = 40 and width -30.
    if (flippedX_) part = {part.right(), part.y, -part.width, part.height};
    return part;
}

}  // namespace engine
