#pragma once

#include <array>
#include <deque>
#include <memory>
#include <optional>

#include "engine/drawing/batcher.h"
#include "engine/drawing/gl_picture.h"
#include "engine/drawing/gl_textures.h"
#include "engine/pictures/image.h"

// Draws a tree of nodes with OpenGL ES 2. Its context is current from its construction to its end.
namespace engine {

class GlRenderer {
public:
    GlRenderer();
    ~GlRenderer();
    GlRenderer(const GlRenderer&) = delete;
    GlRenderer& operator=(const GlRenderer&) = delete;

    // See View::prepare.
    void prepare(const Texture& texture, float pixelsPerPoint) { textures_.prepare(texture, pixelsPerPoint); }
    // Into these whole pixels of what GL shows; the rest is black. Draws nothing and gives false while one of its
    // pictures is still being read.
    bool draw(const Node& root, const Rect& frame, float pixelsPerPoint);
    // Off screen.
    Image picture(const Node& root, Size frame, float pixelsPerPoint);

    int drawCalls() const { return drawCalls_; }

private:
    class Program;
    struct Mask {
        explicit Mask(Size size) : picture(size) {}
        GlPicture picture;
        GlVertices vertices;
        // It shows nothing but these vertices, so it stays right as long as they do.
        bool isPlain = false;
    };

    bool draw(const Node& root, const Rect& frame, float pixelsPerPoint, GLuint buffer);
    bool hasPicturesOf(const Batches& batches);
    void drawMasks(Size frame);
    void drawMask(Mask& mask, const Batches& batches);
    void fill(GLuint buffer, const Rect& frame, const Batches& batches, const GlVertices& vertices);
    const Program& programFor(const Batch& batch);

    Batcher batcher_;
    GlTextures textures_;
    GlVertices vertices_;
    std::array<std::unique_ptr<Program>, 16> programs_;
    std::deque<Mask> masks_;
    std::optional<GlPicture> picture_;
    // How the parts of a stencil come together in a mask: where two edges meet, the more visible one counts.
    GLenum uniting_ = GL_FUNC_ADD;
    int drawCalls_ = 0;
};

}  // namespace engine
