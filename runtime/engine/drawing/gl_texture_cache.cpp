/*
 * Keeps OpenGL copies of textures from two sources: files are read and reduced by background
 * tasks, while other pictures are uploaded from memory in `bind`. A task produces pixels in main
 * memory, and `upload` turns them into OpenGL textures on the calling thread, which has the
 * context. A frame calls `beginFrame`, then `tryLoadTexture` for what it needs, and `bind` once
 * everything is there. `cachedTextureFor` finds the entry and drops copies that are out of date.
 */
#include "engine/drawing/gl_texture_cache.h"

#include <semaphore>

namespace engine {
namespace {

// Creates the mip levels from `minLevel` on at once, because the loaded picture is not kept. Loads at most four files
// at a time, while the other files wait. The waiting files are skipped after a stop request.
std::vector<PremultipliedImage> loadMipLevels(const std::stop_token& stopToken, const std::string& path, int minLevel) {
    static std::counting_semaphore<> freeSlots(4);
    freeSlots.acquire();
    std::vector<PremultipliedImage> levels;
    if (!stopToken.stop_requested()) {
        // A file that cannot be loaded is replaced by a picture of 1 by 1 pixels, so the levels
        // are made in that case too.
        levels = makeMipLevels(Image::load(path).value_or(Image(1, 1)), minLevel, Texture::kMaxMipLevel);
    }
    freeSlots.release();
    return levels;
}

void uploadPart(const Image& image, const Texture::Region& part) {
    const auto upload = [&](const Color* pixels) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    };
    // OpenGL ES 2 expects rows without gaps, so the direct path needs a part as wide as the image.
    // Row 5 of an image 100 wide starts at pixel 500. Opaque colors need no premultiplying.
    if (part.isOpaque) return upload(&image.pixels()[static_cast<std::size_t>(part.y) * image.width()]);
    upload(premultiplyRegion(image, part).colors.data());
}

}  // namespace

void GlTextureCache::preloadTexture(const Texture& texture, float pixelsPerPoint) {
    if (texture.assetPath().empty()) return;
    const int minLevel = minMipLevel(texture, pixelsPerPoint);
    CachedTexture& copy = cachedTextureFor(texture);
    // Replacing a running load would block, because a future from std::async waits for its task
    // when it is replaced.
    if (copy.mipLevels[minLevel] || copy.loadingLevels.valid()) return;
    copy.loadingLevels =
        std::async(std::launch::async, loadMipLevels, stopSource_.get_token(), texture.assetPath(), minLevel);
}

void GlTextureCache::beginFrame(float pixelsPerPoint) {
    pixelsPerPoint_ = pixelsPerPoint;
    // Keeps the entry of a deleted texture while its file is being loaded, because removing the entry would block until
    // the loading has finished.
    std::erase_if(cachedTextures_,
                  [](const auto& entry) { return !entry.second.texture && !entry.second.isLoading(); });
    for (auto& [texture, copy] : cachedTextures_) {
        if (copy.uploadLoadedLevels()) return;
    }
}

bool GlTextureCache::tryLoadTexture(const Texture& texture, int mipLevel) {
    if (texture.assetPath().empty()) return true;
    CachedTexture& copy = cachedTextureFor(texture);
    // Uploads at once instead of leaving it to a later `beginFrame`, since this texture is needed
    // now.
    copy.uploadLoadedLevels();
    if (!copy.mipLevels[mipLevel]) preloadTexture(texture, pixelsPerPoint_);
    return copy.mipLevels[mipLevel] != 0;
}

void GlTextureCache::finishLoading() {
    for (auto& [texture, copy] : cachedTextures_) {
        // `get` waits for the task and leaves the future invalid, so the same result is not
        // uploaded twice.
        if (copy.loadingLevels.valid()) copy.upload(copy.loadingLevels.get());
    }
}

void GlTextureCache::bind(const Texture& texture, int mipLevel, bool smooth) {
    CachedTexture& copy = cachedTextureFor(texture);
    // Covers textures without an asset path, and makes just this one level from the image in
    // memory.
    if (!copy.mipLevels[mipLevel]) copy.upload(makeMipLevels(texture.image(), mipLevel, mipLevel));
    glBindTexture(GL_TEXTURE_2D, copy.mipLevels[mipLevel]);
    const GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

GlTextureCache::CachedTexture& GlTextureCache::cachedTextureFor(const Texture& texture) {
    CachedTexture& copy = cachedTextures_[&texture];
    if (copy.texture.get() != &texture) {
        // The entry is new, or it belongs to a deleted texture that had the same address.
        copy.clear();
        copy.texture = &texture;
    } else if (copy.uploadedRevision != texture.revision()) {
        const auto parts = texture.changedRegionsSince(copy.uploadedRevision);
        // Takes level 0 out of the entry before `clear` would delete it, if the changed regions
        // are known. Just these regions are then uploaded again, while the smaller levels are
        // dropped and made anew on demand.
        const GLuint whole = parts ? std::exchange(copy.mipLevels[0], 0) : 0;
        copy.clear();
        if (whole) {
            glBindTexture(GL_TEXTURE_2D, copy.mipLevels[0] = whole);
            for (const Texture::Region& part : *parts) uploadPart(texture.image(), part);
        }
    }
    copy.uploadedRevision = texture.revision();
    return copy;
}

bool GlTextureCache::CachedTexture::isLoading() const {
    return loadingLevels.valid() && loadingLevels.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

bool GlTextureCache::CachedTexture::uploadLoadedLevels() {
    if (!loadingLevels.valid() || isLoading()) return false;
    upload(loadingLevels.get());
    return true;
}

void GlTextureCache::CachedTexture::upload(const std::vector<PremultipliedImage>& levels) {
    for (std::size_t i = 0; i < levels.size(); ++i) {
        const auto& [width, height, colors] = levels[i];
        // Entry i belongs to mip level i. Levels without pixels are skipped, and an existing level
        // is kept so that its OpenGL texture is not lost.
        if (colors.empty() || mipLevels[i]) continue;
        glGenTextures(1, &mipLevels[i]);
        glBindTexture(GL_TEXTURE_2D, mipLevels[i]);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, colors.data());
    }
}

void GlTextureCache::CachedTexture::clear() {
    // OpenGL ignores the zeros of missing levels.
    glDeleteTextures(static_cast<GLsizei>(mipLevels.size()), mipLevels.data());
    mipLevels = {};
    // Waits for a load that is still running, and discards its result.
    loadingLevels = {};
}

}  // namespace engine
