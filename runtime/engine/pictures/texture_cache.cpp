#include "engine/pictures/texture_cache.h"

#include <map>
#include <string>

#include "engine/device/files.h"
#include "engine/device/missing_files.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

// The textures by the full path of their file.
std::map<std::string, Ref<Texture>, std::less<>>& textures() {
    static auto* textures = new std::map<std::string, Ref<Texture>, std::less<>>;
    return *textures;
}

// PNG assets are decoded later. Other pictures are decoded at once, because their file may be damaged or deleted later.
// The dots per inch of these pictures are ignored, because cameras write arbitrary values.
Ref<Texture> readTexture(std::string_view file, const std::string& path) {
    const std::string bytes = readFile(path);
    const auto header = path.starts_with(assetsFolder()) ? PngHeader::read(bytes) : std::nullopt;
    if (header) return create<Texture>(path, *header, std::string(file));
    auto image = Image::decode(bytes);
    return image ? create<Texture>(std::move(*image), 1, std::string(file)) : nullptr;
}

}  // namespace

Ref<Texture> loadTexture(std::string_view file) {
    const std::string path = fullPath(file);
    if (const auto known = textures().find(path); known != textures().end()) return known->second;
    auto texture = readTexture(file, path);
    if (!texture) {
        if (!file.starts_with('/')) reportMissingFile(file);
        return nullptr;
    }
    if (View* view = director().view()) view->preloadTexture(*texture);
    return textures()[path] = std::move(texture);
}

void removeUnusedTextures() {
    std::erase_if(textures(), [](const auto& entry) { return entry.second->hasSingleReference(); });
}

}  // namespace engine
