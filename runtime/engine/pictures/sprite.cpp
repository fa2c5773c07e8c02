#include "engine/pictures/sprite.h"

#include "engine/drawing/canvas.h"
#include "engine/pictures/textures.h"

namespace engine {
namespace {

Rect wholeOf(const Texture& texture) { return Rect({}, texture.size()); }

}  // namespace

Sprite::Sprite() { setAnchor({0.5f, 0.5f}); }

Ref<Sprite> Sprite::fromFile(std::string_view file) { return showing<Sprite>(file); }
Ref<Sprite> Sprite::fromFrame(std::string_view name) { return fromFrame(frame(name)); }
Ref<Sprite> Sprite::fromFrame(Ref<Frame> frame) { return showing<Sprite>(frame); }
Ref<Sprite> Sprite::fromTexture(Ref<Texture> texture) { return showing<Sprite>(texture); }

bool Sprite::begin(std::string_view file) {
    if (begin(textureOf(file))) return true;
    setContentSize({1, 1});
    return !file.starts_with('/');
}

bool Sprite::begin(const Ref<Frame>& frame) {
    if (!frame) return false;
    frame_ = frame;
    show(frame->texture(), frame->part());
    return true;
}

bool Sprite::begin(const Ref<Texture>& texture) {
    if (texture) show(texture, wholeOf(*texture));
    return texture.get();
}

void Sprite::setFrame(std::string_view name) { setFrame(frame(name)); }

void Sprite::setFrame(Ref<Frame> frame) { begin(frame); }

void Sprite::setTexture(Ref<Texture> texture) {
    texture_ = std::move(texture);
    part_.reset();
}

void Sprite::setTextureRect(const Rect& part) { show(texture_, part); }

void Sprite::show(Ref<Texture> texture, const Rect& part) {
    texture_ = std::move(texture);
    part_ = part;
    if (texture_ && part == wholeOf(*texture_)) part_.reset();
    setContentSize(part.size());
}

std::string_view Sprite::pictureName() const {
    if (frame_ && frame_->texture() == texture_) return frame_->name();
    return texture_ ? texture_->file() : std::string_view();
}

Rect Sprite::textureRect() const {
    if (part_) return *part_;
    return texture_ ? wholeOf(*texture_) : Rect();
}

void Sprite::draw(Canvas& canvas) const {
    if (!texture_) return;
    canvas.picture(*texture_, Rect({}, contentSize()), shownPart(), canvas.tint());
}

Rect Sprite::shownPart() const {
    Rect part = textureRect();
    if (flippedX_) part = {part.right(), part.y, -part.width, part.height};
    if (flippedY_) part = {part.x, part.top(), part.width, -part.height};
    return part;
}

}  // namespace engine
