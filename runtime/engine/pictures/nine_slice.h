#pragma once

#include "engine/pictures/sprite.h"

// A sprite whose size can be set freely: its corners keep their size, edges and middle stretch. A new frame
// or file brings back the picture's own size; the insets stay.
namespace engine {

struct Insets {
    float left = 0;
    float right = 0;
    float top = 0;
    float bottom = 0;
};

class NineSlice : public Sprite {
public:
    static Ref<NineSlice> fromFile(std::string_view file);
    static Ref<NineSlice> fromFrame(std::string_view name);
    static Ref<NineSlice> fromFrame(Ref<Frame> frame);
    static Ref<NineSlice> fromTexture(Ref<Texture> texture);

    // In points; each a third of the picture unless set.
    void setInsets(const Insets& insets) { insets_ = insets; }
    // The picture's own size, whatever it has been stretched to.
    Size pictureSize() const { return textureRect().size(); }

    void draw(Canvas& canvas) const override;

private:
    std::optional<Insets> insets_;
};

}  // namespace engine
