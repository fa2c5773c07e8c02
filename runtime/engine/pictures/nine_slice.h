#pragma once

#include "engine/pictures/sprite.h"

// A sprite that can be enlarged without stretching its corners. Only its edges and its center are stretched. setFrame()
// resets the size to that of the picture, but keeps the insets.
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
    static Ref<NineSlice> fromFrame(Ref<SheetFrame> frame);

    // Sets the sizes of the edges in points. By default each is a third of the picture.
    void setInsets(const Insets& insets) { insets_ = insets; }

    void draw(Canvas& canvas) const override;

private:
    std::optional<Insets> insets_;
};

}  // namespace engine
