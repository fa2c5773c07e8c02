#pragma once

#include <string_view>

#include "engine/pictures/texture.h"

// A cache of textures by file path, so that sprites can share a texture. A PNG asset with 144 dots per inch has two
// pixels per point. All other pictures in this cache have one.
namespace engine {

// Returns null if the file is missing or not a picture.
Ref<Texture> loadTexture(std::string_view file);

// Removes the textures that only this cache still uses.
void removeUnusedTextures();

}  // namespace engine
