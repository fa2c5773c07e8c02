#pragma once

#include <array>
#include <memory>
#include <optional>

#include "engine/drawing/batcher.h"
#include "engine/drawing/gl_textures.h"
#include "engine/pictures/image.h"

// Draws a tree of nodes with OpenGL ES 2. Its context is current from its construction to its end.
namespace engine {

class GlRenderer {
public:
    explicit GlRenderer(Size frame);
    ~GlRenderer();
    GlRenderer(const GlRenderer&) = delete;
    GlRenderer& operator=(const GlRenderer&) = delete;

    // Into what GL shows.
    void draw(const Node& root, float pixelsPerPoint);
    // Off screen.
    Image picture(const Node& root, float pixelsPerPoint);

    int drawCalls() const { return drawCalls_; }

private:
    class Program;
    // A picture that can be drawn into and read from.
    struct Target {
        GLuint texture = 0;
        GLuint buffer = 0;
    };

    void draw(const Node& root, float pixelsPerPoint, GLuint buffer);
    void fill(GLuint buffer, const std::vector<Batch>& batches, std::size_t& vertex);
    const Program& programFor(const Batch& batch);
    Target makeTarget() const;

    int width_;
    int height_;
    GlTextures textures_;
    std::array<std::unique_ptr<Program>, 16> programs_;
    std::vector<Target> masks_;
    std::optional<Target> picture_;
    GLuint vertices_ = 0;
    // How the parts of a stencil come together in a mask: where two edges meet, the more visible one counts.
    GLenum uniting_ = GL_FUNC_ADD;
    int drawCalls_ = 0;
};

}  // namespace engine
