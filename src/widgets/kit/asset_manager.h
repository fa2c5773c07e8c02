#pragma once

#include <set>
#include <string>
#include <string_view>

#include "engine/pictures/nine_slice.h"

// Knows the sprite sheets that the splash has loaded; `makeSprite` and `makeNineSlice` (building.h) are the short
// ways to their frames. A frame that none of them has gives a plain board, never null, and is noted as missing.
class AssetManager {
public:
    static AssetManager* getInstance();

    void loadAssets(std::string_view plistFile);

    engine::Ref<engine::Sprite> createFromSpriteSheetWithFrameName(std::string_view frameName) const;
    engine::Ref<engine::NineSlice> scale9CreateFromSpriteSheetWithFrameName(std::string_view frameName) const;

private:
    engine::Ref<engine::Frame> registeredFrame(std::string_view name) const;

    std::set<std::string, std::less<>> frameNames_;
};
