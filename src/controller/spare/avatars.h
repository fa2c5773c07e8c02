#pragma once

#include <string>

#include "engine/core/object.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace roles {

class PlayerPictures;

// Returns the default icon. If the player is neither a guest nor a computer player, also downloads their picture to the
// cache.
engine::Ref<engine::Sprite> getYarvelPlayerAvatarImageForId(PlayerPictures& pictures, const std::string& id);

// Returns whether the player's picture has expired.
bool isAvatarUpdationNeededFor(const std::string& id);
// `name` has no file extension.
void saveImageInCache(const engine::Image& image, const std::string& name);

}  // namespace roles
