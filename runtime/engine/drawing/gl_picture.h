#pragma once

#include <GLES2/gl2.h>

#include <vector>

#include "engine/drawing/batches.h"

// The two things of GL that the renderer keeps for each picture that it draws. Both need a current context all their
// life.
namespace engine {

// A picture that can be drawn into and read from.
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

// The vertices of batches, one after the other.
class GlVertices {
public:
    enum Attribute : GLuint { kPosition, kTexturePoint, kColor };

    GlVertices() { glGenBuffers(1, &buffer_); }
    ~GlVertices() { glDeleteBuffers(1, &buffer_); }
    GlVertices(const GlVertices&) = delete;
    GlVertices& operator=(const GlVertices&) = delete;

    // False when it holds just these already.
    bool take(const Batches& batches);
    void bind() const;

private:
    bool holds(const Batches& batches) const;

    GLuint buffer_ = 0;
    std::vector<PixelVertex> held_;
};

}  // namespace engine
