#pragma once

#include <string_view>

#include "engine/pictures/nine_slice.h"

// Makes pictures of the frames of sprite sheets that are loaded; `makeSprite` and `makeNineSlice` (building.h) are the
// short ways to their frames. A frame that none of them has gives a plain board, never null, and is noted as missing.
class AssetManager {
public:
    static AssetManager* getInstance();

    void loadAssets(std::string_view plistFile);

    engine::Ref<engine::Sprite> createFromSpriteSheetWithFrameName(std::string_view frameName) const;
    engine::Ref<engine::NineSlice> scale9CreateFromSpriteSheetWithFrameName(std::string_view frameName) const;
};
