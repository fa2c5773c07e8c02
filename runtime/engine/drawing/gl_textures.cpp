#include "engine/drawing/gl_textures.h"

#include <semaphore>

namespace engine {
namespace {

// Creates all mip levels at once, because the loaded picture is not kept. Loads at most four files at a time, while the
// other files wait. If the program ends, the waiting files are skipped, so the program ends faster.
std::vector<Pixels> readSizes(const std::stop_token& end, const std::string& path, int leastHalvings) {
    static std::counting_semaphore<> turns(4);
    turns.acquire();
    std::vector<Pixels> sizes;
    if (!end.stop_requested()) {
        sizes = sizesOf(Image::load(path).value_or(Image(1, 1)), leastHalvings, Texture::kMostHalvings);
    }
    turns.release();
    return sizes;
}

void uploadPart(const Image& image, const Texture::Part& part) {
    const auto upload = [&](const Color* pixels) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    };
    if (part.isOpaque) return upload(&image.pixels()[static_cast<std::size_t>(part.y) * image.width()]);
    upload(pixelsOf(image, part).colors.data());
}

}  // namespace

void GlTextures::prepare(const Texture& texture, float pixelsPerPoint) {
    if (texture.shippedPath().empty()) return;
    const int least = leastHalvings(texture, pixelsPerPoint);
    Copy& copy = copyOf(texture);
    if (copy.sizes[least] || copy.coming.valid()) return;
    copy.coming = std::async(std::launch::async, readSizes, end_.get_token(), texture.shippedPath(), least);
}

void GlTextures::beginFrame(float pixelsPerPoint) {
    pixelsPerPoint_ = pixelsPerPoint;
    // Keeps the entry of a deleted texture while its file is being loaded, because removing the entry would block until
    // the loading has finished.
    std::erase_if(copies_, [](const auto& entry) { return !entry.second.texture && !entry.second.isBeingRead(); });
    for (auto& [texture, copy] : copies_) {
        if (copy.takeWhatHasCome()) return;
    }
}

bool GlTextures::isHere(const Texture& texture, int halvings) {
    if (texture.shippedPath().empty()) return true;
    Copy& copy = copyOf(texture);
    copy.takeWhatHasCome();
    if (!copy.sizes[halvings]) prepare(texture, pixelsPerPoint_);
    return copy.sizes[halvings] != 0;
}

void GlTextures::finishReading() {
    for (auto& [texture, copy] : copies_) {
        if (copy.coming.valid()) copy.upload(copy.coming.get());
    }
}

void GlTextures::bind(const Texture& texture, int halvings, bool smooth) {
    Copy& copy = copyOf(texture);
    if (!copy.sizes[halvings]) copy.upload(sizesOf(texture.image(), halvings, halvings));
    glBindTexture(GL_TEXTURE_2D, copy.sizes[halvings]);
    const GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

GlTextures::Copy& GlTextures::copyOf(const Texture& texture) {
    Copy& copy = copies_[&texture];
    if (copy.texture.get() != &texture) {
        // The previous texture at this address has been deleted, and a new one has been created there.
        copy.forget();
        copy.texture = &texture;
    } else if (copy.revision != texture.revision()) {
        const auto parts = texture.writtenSince(copy.revision);
        const GLuint whole = parts ? std::exchange(copy.sizes[0], 0) : 0;
        copy.forget();
        if (whole) {
            glBindTexture(GL_TEXTURE_2D, copy.sizes[0] = whole);
            for (const Texture::Part& part : *parts) uploadPart(texture.image(), part);
        }
    }
    copy.revision = texture.revision();
    return copy;
}

bool GlTextures::Copy::isBeingRead() const {
    return coming.valid() && coming.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

bool GlTextures::Copy::takeWhatHasCome() {
    if (!coming.valid() || isBeingRead()) return false;
    upload(coming.get());
    return true;
}

void GlTextures::Copy::upload(const std::vector<Pixels>& made) {
    for (std::size_t i = 0; i < made.size(); ++i) {
        const auto& [width, height, colors] = made[i];
        if (colors.empty() || sizes[i]) continue;
        glGenTextures(1, &sizes[i]);
        glBindTexture(GL_TEXTURE_2D, sizes[i]);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, colors.data());
    }
}

void GlTextures::Copy::forget() {
    glDeleteTextures(static_cast<GLsizei>(sizes.size()), sizes.data());
    sizes = {};
    coming = {};
}

}  // namespace engine
