#include "engine/drawing/gl_textures.h"

#include <algorithm>
#include <vector>

namespace engine {
namespace {

struct Pixels {
    int width;
    int height;
    std::vector<Color> colors;
};

// The mean of a block of pixels, each multiplied by its alpha.
Color meanOf(const Image& image, const Texture::Part& block) {
    unsigned r = 0, g = 0, b = 0, a = 0;
    for (int y = block.y; y < block.y + block.height; ++y) {
        for (int x = block.x; x < block.x + block.width; ++x) {
            const Color color = image.at(x, y);
            r += color.r * color.a;
            g += color.g * color.a;
            b += color.b * color.a;
            a += 255 * color.a;
        }
    }
    if (a == 0) return {0, 0, 0, 0};
    const float share = 1.0f / static_cast<float>(255 * block.width * block.height);
    const auto mean = [&](unsigned sum) { return static_cast<std::uint8_t>(static_cast<float>(sum) * share + 0.5f); };
    return {mean(r), mean(g), mean(b), mean(a)};
}

Pixels pixelsOf(const Image& image, const Texture::Part& part, int halvings) {
    const int across = std::min(1 << halvings, part.width);
    const int down = std::min(1 << halvings, part.height);
    Pixels pixels{part.width / across, part.height / down, {}};
    pixels.colors.reserve(static_cast<std::size_t>(pixels.width) * pixels.height);
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            pixels.colors.push_back(meanOf(image, {part.x + x * across, part.y + y * down, across, down}));
        }
    }
    return pixels;
}

GLuint upload(const Image& image, int halvings) {
    const Pixels pixels = pixelsOf(image, {0, 0, image.width(), image.height()}, halvings);
    GLuint name = 0;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, pixels.width, pixels.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.colors.data());
    return name;
}

void uploadPart(const Image& image, const Texture::Part& part) {
    glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    pixelsOf(image, part, 0).colors.data());
}

}  // namespace

void GlTextures::bind(const Texture& texture, int halvings, bool smooth) {
    GLuint& name = copyOf(texture).sizes[halvings];
    if (!name) name = upload(texture.image(), halvings);
    glBindTexture(GL_TEXTURE_2D, name);
    const GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

GlTextures::Copy& GlTextures::copyOf(const Texture& texture) {
    Copy& copy = copies_[&texture];
    if (copy.texture.get() != &texture) {
        // Another one has taken the place of a texture that is gone.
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

void GlTextures::forgetUnused() {
    std::erase_if(copies_, [](const auto& entry) { return !entry.second.texture; });
}

void GlTextures::Copy::forget() {
    glDeleteTextures(static_cast<GLsizei>(sizes.size()), sizes.data());
    sizes = {};
}

}  // namespace engine
