#pragma once

#include <string>
#include <string_view>

#include "engine/pictures/texture.h"

// A named part of a sprite sheet's texture. Frames that somebody holds go on working when their sheet has
// been removed.
//
// A sheet is a property list with "texture", a picture file in the same folder, and "frames", from a frame's
// name to "x", "y" (from the top left), "width" and "height" in points. Each frame's border pixels are
// repeated around it in the picture, or its neighbours would shine through; tools/make_sheet.py does so.
namespace engine {

class Frame : public Object {
public:
    Frame(Ref<Texture> texture, const Rect& part, std::string name = {})
        : texture_(std::move(texture)), part_(part), name_(std::move(name)) {}

    const std::string& name() const { return name_; }
    const Ref<Texture>& texture() const { return texture_; }
    // In points of the texture, from its top left corner.
    const Rect& part() const { return part_; }

private:
    Ref<Texture> texture_;
    Rect part_;
    std::string name_;
};

// Adding a sheet again changes nothing. Of two frames with the same name the one added first counts.
void addSheet(std::string_view file);
void removeSheet(std::string_view file);
// Null when no sheet has it.
Ref<Frame> frame(std::string_view name);

}  // namespace engine
