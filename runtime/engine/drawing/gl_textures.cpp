#include "engine/drawing/gl_textures.h"

#include <algorithm>

namespace engine {
namespace {

Color multipliedByAlpha(Color color) { return Color{color.a, color.a, color.a, 255} * color; }

std::vector<Color> pixelsOf(const Image& image, const Texture::Part& part) {
    std::vector<Color> pixels;
    pixels.reserve(static_cast<std::size_t>(part.width) * part.height);
    for (int y = part.y; y < part.y + part.height; ++y) {
        const Color* row = &image.pixels()[static_cast<std::size_t>(y) * image.width() + part.x];
        std::transform(row, row + part.width, std::back_inserter(pixels), multipliedByAlpha);
    }
    return pixels;
}

struct Pixels {
    int width;
    int height;
    std::vector<Color> colors;
};

// Each pixel is the mean of four.
Pixels halved(const Pixels& from) {
    Pixels half{std::max(1, from.width / 2), std::max(1, from.height / 2), {}};
    half.colors.reserve(static_cast<std::size_t>(half.width) * half.height);
    for (int y = 0; y < half.height; ++y) {
        const Color* upper = &from.colors[static_cast<std::size_t>(2 * y) * from.width];
        const Color* lower = 2 * y + 1 < from.height ? upper + from.width : upper;
        for (int x = 0; x < half.width; ++x) {
            const int left = 2 * x;
            const int right = std::min(left + 1, from.width - 1);
            const auto mean = [&](std::uint8_t Color::*channel) {
                return static_cast<std::uint8_t>(
                    (upper[left].*channel + upper[right].*channel + lower[left].*channel + lower[right].*channel + 2) /
                    4);
            };
            half.colors.push_back({mean(&Color::r), mean(&Color::g), mean(&Color::b), mean(&Color::a)});
        }
    }
    return half;
}

GLuint upload(const Pixels& pixels) {
    GLuint name = 0;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, pixels.width, pixels.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.colors.data());
    return name;
}

std::vector<GLuint> uploadSizes(const Image& image, int halvings) {
    Pixels pixels{image.width(), image.height(), pixelsOf(image, {0, 0, image.width(), image.height()})};
    std::vector<GLuint> sizes{upload(pixels)};
    for (int i = 0; i < halvings; ++i) {
        pixels = halved(pixels);
        sizes.push_back(upload(pixels));
    }
    return sizes;
}

void uploadPart(const Image& image, const Texture::Part& part) {
    glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    pixelsOf(image, part).data());
}

}  // namespace

void GlTextures::bind(const Texture& texture, int halvings, bool smooth) {
    Copy& copy = copyOf(texture);
    if (static_cast<int>(copy.sizes.size()) <= halvings) {
        copy.forget();
        copy.sizes = uploadSizes(texture.image(), halvings);
    }
    glBindTexture(GL_TEXTURE_2D, copy.sizes[halvings]);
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
        if (parts && copy.sizes.size() == 1) {
            glBindTexture(GL_TEXTURE_2D, copy.sizes[0]);
            for (const Texture::Part& part : *parts) uploadPart(texture.image(), part);
        } else {
            copy.forget();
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
    sizes.clear();
}

}  // namespace engine
