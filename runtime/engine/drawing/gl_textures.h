#pragma once

#include <GLES2/gl2.h>

#include <array>
#include <map>

#include "engine/pictures/texture.h"

// The renderer's own copies of textures, with their colours multiplied by alpha, so that smoothing brings no
// colour in from transparent pixels. A picture that is drawn small comes from a copy halved in size, or every
// other pixel would be skipped. Needs a current GL context from the first copy to the end.
namespace engine {

class GlTextures {
public:
    // Binds it, brought up to date.
    void bind(const Texture& texture, int halvings, bool smooth);
    // Drops the copies of textures that are gone.
    void forgetUnused();

private:
    struct Copy {
        Copy() = default;
        ~Copy() { forget(); }
        Copy(const Copy&) = delete;
        Copy& operator=(const Copy&) = delete;
        void forget();

        Weak<const Texture> texture;
        unsigned revision = 0;
        // Each half as large as the one before; 0 until it is needed.
        std::array<GLuint, Texture::kMostHalvings + 1> sizes{};
    };

    Copy& copyOf(const Texture& texture);

    std::map<const Texture*, Copy> copies_;
};

}  // namespace engine
