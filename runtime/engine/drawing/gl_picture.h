#pragma once

#include <GLES2/gl2.h>

#include <vector>

#include "engine/drawing/batches.h"

// A render target and a vertex buffer of OpenGL, which the renderer keeps for the next frames. Both classes need a
// current OpenGL context from their construction to their destruction.
namespace engine {

// A texture that OpenGL can draw into and read from.
class GlPicture {
public:
    explicit GlPicture(Size size);
    ~GlPicture();
    GlPicture(const GlPicture&) = delete;
    GlPicture& operator=(const GlPicture&) = delete;

    Size size() const { return size_; }
    GLuint texture() const { return texture_; }
    GLuint buffer() const { return buffer_; }

private:
    Size size_;
    GLuint texture_ = 0;
    GLuint buffer_ = 0;
};

// A vertex buffer with the vertices of several batches, one batch after the other.
class GlVertices {
public:
    enum Attribute : GLuint { kPosition, kTexturePoint, kColor };

    GlVertices() { glGenBuffers(1, &buffer_); }
    ~GlVertices() { glDeleteBuffers(1, &buffer_); }
    GlVertices(const GlVertices&) = delete;
    GlVertices& operator=(const GlVertices&) = delete;

    // Uploads the vertices of the batches. Returns false if the buffer already contains the same vertices.
    bool take(const Batches& batches);
    void bind() const;

private:
    bool holds(const Batches& batches) const;

    GLuint buffer_ = 0;
    std::vector<PixelVertex> held_;
};

}  // namespace engine
