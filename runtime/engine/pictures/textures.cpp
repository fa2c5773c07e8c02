/*
 * Loads pictures and shares one texture per full path. A lookup that fails is not stored, so the
 * next request tries the file again.
 */
#include "engine/pictures/textures.h"

#include <map>
#include <string>

#include "engine/device/files.h"
#include "engine/device/missing_files.h"

namespace engine {
namespace {

// By full path.
std::map<std::string, Ref<Texture>, std::less<>>& textures() {
    // Allocated once and not deleted, so no texture is destroyed during the destruction of static
    // objects at exit.
    static auto* textures = new std::map<std::string, Ref<Texture>, std::less<>>;
    return *textures;
}

}  // namespace

Ref<Texture> textureOf(std::string_view file) {
    const std::string path = fullPath(file);
    if (const auto known = textures().find(path); known != textures().end()) return known->second;
    auto image = path.empty() ? std::nullopt : Image::load(path);
    if (!image) {
        // Absolute paths fail silently; other names are noted as missing.
        if (!file.starts_with('/')) noteMissingFile(file);
        return nullptr;
    }
    return textures()[path] = create<Texture>(std::move(*image));
}

void dropUnusedTextures() {
    // The one remaining reference is the map's own.
    std::erase_if(textures(), [](const auto& entry) { return entry.second->isHeldOnce(); });
}

bool reloadTexture(std::string_view file) {
    const std::string path = fullPath(file);
    auto image = path.empty() ? std::nullopt : Image::load(path);
    if (!image) return false;
    // Inserts a null entry if the path is new, which the else branch fills. This happens after the
    // image check, so a failed load leaves the map unchanged.
    auto& texture = textures()[path];
    if (texture) {
        texture->replace(std::move(*image));
    } else {
        texture = create<Texture>(std::move(*image));
    }
    return true;
}

}  // namespace engine
