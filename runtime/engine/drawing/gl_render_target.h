#pragma once

#include <GLES2/gl2.h>

#include <vector>

#include "engine/drawing/batch_list.h"

// A render target and a vertex buffer of OpenGL, which the renderer keeps for the next frames. Both classes need a
// current OpenGL context from their construction to their destruction.
namespace engine {

// A texture that OpenGL can draw into and read from.
class GlRenderTarget {
public:
    explicit GlRenderTarget(Size size);
    ~GlRenderTarget();
    GlRenderTarget(const GlRenderTarget&) = delete;
    GlRenderTarget& operator=(const GlRenderTarget&) = delete;

    Size size() const { return size_; }
    GLuint texture() const { return texture_; }
    GLuint framebuffer() const { return framebuffer_; }

private:
    Size size_;
    GLuint texture_ = 0;
    GLuint framebuffer_ = 0;
};

// A vertex buffer with the vertices of several batches, one batch after the other.
class GlVertexBuffer {
public:
    enum Attribute : GLuint { kPosition, kTexturePoint, kColor };

    GlVertexBuffer() { glGenBuffers(1, &buffer_); }
    ~GlVertexBuffer() { glDeleteBuffers(1, &buffer_); }
    GlVertexBuffer(const GlVertexBuffer&) = delete;
    GlVertexBuffer& operator=(const GlVertexBuffer&) = delete;

    // Uploads the vertices of the batches. Returns false if the buffer already contains the same vertices.
    bool update(const BatchList& batches);
    void bind() const;

private:
    bool containsVerticesOf(const BatchList& batches) const;

    GLuint buffer_ = 0;
    std::vector<PixelVertex> uploadedVertices_;
};

}  // namespace engine
