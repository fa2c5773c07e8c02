#pragma once

#include <array>
#include <deque>
#include <memory>
#include <optional>

#include "engine/drawing/batcher.h"
#include "engine/drawing/gl_picture.h"
#include "engine/drawing/gl_textures.h"
#include "engine/pictures/image.h"

// Draws a node tree with OpenGL ES 2. Needs a current OpenGL context from its construction to its destruction.
namespace engine {

class GlRenderer {
public:
    GlRenderer();
    ~GlRenderer();
    GlRenderer(const GlRenderer&) = delete;
    GlRenderer& operator=(const GlRenderer&) = delete;

    // See View::preloadTexture.
    void prepare(const Texture& texture, float pixelsPerPoint) { textures_.prepare(texture, pixelsPerPoint); }
    // Draws the tree into `viewport`, given in whole pixels of the window. The rest of the window becomes black. Draws
    // nothing and returns false while a texture is still being loaded.
    bool draw(const Node& root, const Rect& frame, float pixelsPerPoint);
    // Draws the tree off screen and returns the picture.
    Image picture(const Node& root, Size frame, float pixelsPerPoint);

    int drawCalls() const { return drawCalls_; }

private:
    class Program;
    struct Mask {
        explicit Mask(Size size) : picture(size) {}
        GlPicture picture;
        GlVertices vertices;
        // True if the mask was drawn without textures or other masks. It is then drawn again only if its vertices
        // change.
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
    // The blend equation for drawing the triangles of a stencil into a mask. With GL_MAX_EXT, a pixel that two
    // triangles cover gets the higher alpha of the two. GL_FUNC_ADD is used if OpenGL does not support GL_MAX_EXT.
    GLenum uniting_ = GL_FUNC_ADD;
    int drawCalls_ = 0;
};

}  // namespace engine
