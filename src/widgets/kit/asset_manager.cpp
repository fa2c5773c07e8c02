#include "widgets/kit/asset_manager.h"

#include "engine/device/missing_files.h"
#include "engine/pictures/property_list.h"

using namespace engine;

namespace {
constexpr char kPlaceholder[] = "board_9patch.png";
}

AssetManager* AssetManager::getInstance() {
    static AssetManager instance;
    return &instance;
}

void AssetManager::loadAssets(std::string_view plistFile) {
    addSheet(plistFile);
    const PropertyValue sheet = readPropertyList(plistFile);
    for (const auto& [name, place] : sheet["frames"].dictionary()) frameNames_.insert(name);
}

Ref<Sprite> AssetManager::createFromSpriteSheetWithFrameName(std::string_view frameName) const {
    if (auto found = registeredFrame(frameName)) return Sprite::fromFrame(found);
    return Sprite::fromFile(kPlaceholder);
}

Ref<NineSlice> AssetManager::scale9CreateFromSpriteSheetWithFrameName(std::string_view frameName) const {
    if (auto found = registeredFrame(frameName)) return NineSlice::fromFrame(found);
    if (auto placeholder = frame(kPlaceholder)) return NineSlice::fromFrame(placeholder);
    return NineSlice::fromFile(kPlaceholder);
}

Ref<Frame> AssetManager::registeredFrame(std::string_view name) const {
    auto found = frameNames_.contains(name) ? frame(name) : nullptr;
    if (!found) noteMissingFile(name);
    return found;
}
