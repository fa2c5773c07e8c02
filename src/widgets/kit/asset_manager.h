#pragma once

#include <string_view>

#include "engine/pictures/nine_slice.h"

// Creates sprites and nine-slices from the frames of the loaded sprite sheets. Screens usually call `makeSprite` and
// `makeNineSlice` (node_helpers.h) instead. If no sheet contains the frame, the functions report it as missing and
// return a placeholder picture, never null.
class AssetManager {
public:
    static AssetManager* getInstance();

    void loadAssets(std::string_view plistFile);

    engine::Ref<engine::Sprite> createFromSpriteSheetWithFrameName(std::string_view frameName) const;
    engine::Ref<engine::NineSlice> scale9CreateFromSpriteSheetWithFrameName(std::string_view frameName) const;
};
