#pragma once

#include <GLES2/gl2.h>

#include <array>
#include <future>
#include <map>
#include <stop_token>

#include "engine/drawing/texture_sizes.h"

// The renderer's own copies of textures. A picture that is drawn small comes from a copy halved in size, or every
// other pixel would be skipped. Needs a current GL context from the first copy to the end.
namespace engine {

class GlTextures {
public:
    GlTextures() = default;
    ~GlTextures() { end_.request_stop(); }  // or closing the window would wait until all has been read

    // Reads a shipped picture on a thread of its own, so that no frame has to.
    void prepare(const Texture& texture, float pixelsPerPoint);
    // Before each frame: takes over one that has been read meanwhile, and drops the copies of textures that are gone.
    void beginFrame(float pixelsPerPoint);
    // False while it is being read, which this begins if need be. Ask before binding it.
    bool isHere(const Texture& texture, int halvings);
    // Binds it, brought up to date.
    void bind(const Texture& texture, int halvings, bool smooth);
    // Waits for all that is being read.
    void finishReading();

private:
    struct Copy {
        Copy() = default;
        ~Copy() { forget(); }
        Copy(const Copy&) = delete;
        Copy& operator=(const Copy&) = delete;
        void forget();
        bool isBeingRead() const;
        // Takes over what has been read; false when there is nothing new.
        bool takeWhatHasCome();
        // Those of them that it lacks.
        void upload(const std::vector<Pixels>& made);

        Weak<const Texture> texture;
        unsigned revision = 0;
        // Each half as large as the one before; 0 until it is needed.
        std::array<GLuint, Texture::kMostHalvings + 1> sizes{};
        std::future<std::vector<Pixels>> coming;
    };

    Copy& copyOf(const Texture& texture);

    std::stop_source end_;
    std::map<const Texture*, Copy> copies_;
    float pixelsPerPoint_ = 1;
};

}  // namespace engine
