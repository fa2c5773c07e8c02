#pragma once

#include <array>
#include <deque>
#include <memory>
#include <optional>

#include "engine/drawing/batch_builder.h"
#include "engine/drawing/gl_render_target.h"
#include "engine/drawing/gl_texture_cache.h"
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
    void preloadTexture(const Texture& texture, float pixelsPerPoint) {
        textureCache_.preloadTexture(texture, pixelsPerPoint);
    }
    // Draws the tree into `viewport`, given in whole pixels of the window. The rest of the window becomes black. Draws
    // nothing and returns false if a texture that it needs is still being loaded.
    bool draw(const Node& root, const Rect& viewport, float pixelsPerPoint);
    // Draws the tree off screen and returns the picture.
    Image renderToImage(const Node& root, Size frameSize, float pixelsPerPoint);

    int drawCallCount() const { return drawCallCount_; }

private:
    class ShaderProgram;
    struct Mask {
        explicit Mask(Size size) : renderTarget(size) {}
        GlRenderTarget renderTarget;
        GlVertexBuffer vertexBuffer;
        // True if the mask was drawn without textures, alpha thresholds and other masks. While this stays so, it is
        // drawn again only if its vertices change.
        bool dependsOnlyOnVertices = false;
    };

    bool draw(const Node& root, const Rect& viewport, float pixelsPerPoint, GLuint buffer);
    bool tryLoadTextures(const BatchList& batches);
    void drawMasks(Size frameSize);
    void drawMask(Mask& mask, const BatchList& batches);
    void drawBatches(GLuint buffer, const Rect& viewport, const BatchList& batches, const GlVertexBuffer& vertices);
    const ShaderProgram& shaderProgramFor(const Batch& batch);

    BatchBuilder batchBuilder_;
    GlTextureCache textureCache_;
    GlVertexBuffer vertexBuffer_;
    std::array<std::unique_ptr<ShaderProgram>, 16> shaderPrograms_;
    std::deque<Mask> masks_;
    std::optional<GlRenderTarget> offScreenTarget_;
    // The blend equation for drawing the triangles of a stencil into a mask. With GL_MAX_EXT, a pixel that two
    // triangles cover gets the higher alpha of the two. GL_FUNC_ADD is used if OpenGL does not support GL_MAX_EXT.
    GLenum maskBlendEquation_ = GL_FUNC_ADD;
    int drawCallCount_ = 0;
};

}  // namespace engine
