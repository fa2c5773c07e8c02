#pragma once

#include <string>

#include "engine/core/object.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace roles {

class Pictures;

// Shows the default icon, and fetches a Facebook player's picture ahead of time.
engine::Ref<engine::Sprite> getYarvelPlayerAvatarImageForId(Pictures& pictures, const std::string& id);

// Whether the picture's time is over.
bool isAvatarUpdationNeededFor(const std::string& id);
// `name` has no ending.
void saveImageInCache(const engine::Image& image, const std::string& name);

}  // namespace roles
