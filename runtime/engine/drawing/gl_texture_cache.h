#pragma once

#include <GLES2/gl2.h>

#include <array>
#include <future>
#include <map>
#include <stop_token>

#include "engine/drawing/mip_levels.h"

// The OpenGL copies of the textures. A texture that is drawn small usually uses a smaller copy, since OpenGL would
// otherwise skip pixels. An OpenGL context must be current whenever a function of the cache is called, and when the
// cache is destroyed.
namespace engine {

class GlTextureCache {
public:
    GlTextureCache() = default;
    // Skips the files that still wait to be loaded. Otherwise, closing the window would take longer.
    ~GlTextureCache() { stopSource_.request_stop(); }

    // Starts to load the texture's file on another thread. Does nothing for textures without an asset path.
    void preloadTexture(const Texture& texture, float pixelsPerPoint);
    // Called before each frame. Removes the copies of deleted textures, and uploads at most one texture whose file has
    // been loaded.
    void beginFrame(float pixelsPerPoint);
    // Returns whether the texture can be bound at this mip level. If its file must be loaded first, starts to load it.
    // Call this before `bind`.
    bool tryLoadTexture(const Texture& texture, int mipLevel);
    // Binds the copy of the texture, after updating it if the texture has changed.
    void bind(const Texture& texture, int mipLevel, bool smooth);
    // Waits until all textures that are being loaded are ready.
    void finishLoading();

private:
    struct CachedTexture {
        CachedTexture() = default;
        ~CachedTexture() { clear(); }
        CachedTexture(const CachedTexture&) = delete;
        CachedTexture& operator=(const CachedTexture&) = delete;
        void clear();
        bool isLoading() const;
        // Uploads the mip levels that have been loaded. Returns false if there are none.
        bool uploadLoadedLevels();
        // Uploads the mip levels that this copy does not have yet.
        void upload(const std::vector<PremultipliedImage>& levels);

        Weak<const Texture> texture;
        unsigned uploadedRevision = 0;
        // The OpenGL texture of each mip level, or 0 if there is none. Each level is half as large as the level before.
        std::array<GLuint, Texture::kMaxMipLevel + 1> mipLevels{};
        std::future<std::vector<PremultipliedImage>> loadingLevels;
    };

    CachedTexture& cachedTextureFor(const Texture& texture);

    std::stop_source stopSource_;
    std::map<const Texture*, CachedTexture> cachedTextures_;
    float pixelsPerPoint_ = 1;
};

}  // namespace engine
