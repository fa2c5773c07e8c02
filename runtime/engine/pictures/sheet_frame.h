#pragma once

#include <string>
#include <string_view>

#include "engine/pictures/texture.h"

// A named part of a sprite sheet's texture. A frame stays usable after its sheet has been removed.
//
// A sprite sheet is a property list with two entries. "texture" is a picture file in the same folder. "frames" maps the
// name of each frame to its "x" and "y" (from the top left), "width" and "height" in points. In the picture, the border
// pixels of each frame are repeated around it, because otherwise the neighbouring frames would shine through.
// tools/make_sheet.py does this.
namespace engine {

class SheetFrame : public Object {
public:
    SheetFrame(Ref<Texture> texture, const Rect& textureRect, std::string name = {})
        : texture_(std::move(texture)), textureRect_(textureRect), name_(std::move(name)) {}

    const std::string& name() const { return name_; }
    const Ref<Texture>& texture() const { return texture_; }
    // Returns the frame's position and size in the texture, in points from the top left corner.
    const Rect& textureRect() const { return textureRect_; }

private:
    Ref<Texture> texture_;
    Rect textureRect_;
    std::string name_;
};

// Adding the same sheet again has no effect. If two sheets contain a frame with the same name, the frame of the first
// sheet is used.
void addSpriteSheet(std::string_view file);
void removeSpriteSheet(std::string_view file);
// Returns null if no sheet contains a frame with this name.
Ref<SheetFrame> findSheetFrame(std::string_view name);

}  // namespace engine
