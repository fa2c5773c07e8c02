#pragma once

#include <string_view>

#include "engine/pictures/texture.h"

// The textures of picture files by their path, so that a second sprite of a file shares the first one's.
// A shipped PNG of 144 dots to the inch has two pixels to the point; all other pictures have one.
namespace engine {

// Null when the file is missing or no picture.
Ref<Texture> textureOf(std::string_view file);

// Forgets those that nobody but this cache holds.
void dropUnusedTextures();

}  // namespace engine
