/*
 * Finds frames by name in the loaded sprite sheets and wraps them as sprites or nine-slices, with
 * a placeholder when the lookup fails. A sheet must be added through loadAssets before its frames
 * can be found here.
 */
#include "widgets/kit/asset_manager.h"

#include "engine/device/missing_files.h"

using namespace engine;

namespace {

constexpr char kPlaceholder[] = "board_9patch.png";

Ref<SheetFrame> loadedFrame(std::string_view name) {
    auto found = findSheetFrame(name);
    if (!found) reportMissingFile(name);
    return found;
}

}  // namespace

AssetManager* AssetManager::getInstance() {
    static AssetManager instance;
    return &instance;
}

void AssetManager::loadAssets(std::string_view plistFile) { addSpriteSheet(plistFile); }

Ref<Sprite> AssetManager::createFromSpriteSheetWithFrameName(std::string_view frameName) const {
    if (auto found = loadedFrame(frameName)) return Sprite::fromFrame(found);
    return Sprite::fromFile(kPlaceholder);
}

Ref<NineSlice> AssetManager::scale9CreateFromSpriteSheetWithFrameName(std::string_view frameName) const {
    if (auto found = loadedFrame(frameName)) return NineSlice::fromFrame(found);
    // Calls findSheetFrame directly, so a placeholder absent from the sheets is not reported as
    // missing too.
    if (auto placeholder = findSheetFrame(kPlaceholder)) return NineSlice::fromFrame(placeholder);
    return NineSlice::fromFile(kPlaceholder);
}
