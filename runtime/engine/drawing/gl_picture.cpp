/*
 * Wraps a texture that can be drawn into, and a vertex buffer that is uploaded again only when its
 * content differs. `take` asks `holds` to compare the batches with a copy in main memory, and
 * replaces the copy and the buffer after a difference. `bind` connects the buffer to the shader
 * attributes, so it comes before the draw calls that read these vertices.
 */
#include "engine/drawing/gl_picture.h"

#include <cstddef>
#include <cstring>

namespace engine {

GlPicture::GlPicture(Size size) : size_(size) {
    glGenTextures(1, &texture_);
    glBindTexture(GL_TEXTURE_2D, texture_);
    // No smoothing is needed, because every pixel is read at the position where it was drawn.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    // OpenGL ES 2 without extensions samples a picture as black if its sides are not powers of two
    // and it is not clamped.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, static_cast<GLsizei>(size.width), static_cast<GLsizei>(size.height), 0,
                 GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glGenFramebuffers(1, &buffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0);
}

GlPicture::~GlPicture() {
    glDeleteFramebuffers(1, &buffer_);
    glDeleteTextures(1, &texture_);
}

bool GlVertices::holds(const Batches& batches) const {
    std::span<const PixelVertex> rest = held_;
    for (const Batch& batch : batches) {
        const std::span vertices = batch.vertices;
        if (vertices.size() > rest.size()) return false;
        if (std::memcmp(vertices.data(), rest.data(), vertices.size_bytes()) != 0) return false;
        rest = rest.subspan(vertices.size());
    }
    // Vertices left over mean a difference. Batch borders do not count: batches of 6 and 3
    // vertices match a held run of 9, but 6 alone leave 3 over.
    return rest.empty();
}

bool GlVertices::take(const Batches& batches) {
    if (holds(batches)) return false;
    held_.clear();
    for (const Batch& batch : batches) held_.insert(held_.end(), batch.vertices.begin(), batch.vertices.end());
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(std::span(held_).size_bytes()), held_.data(), GL_STREAM_DRAW);
    return true;
}

void GlVertices::bind() const {
    const auto describe = [](GLuint attribute, GLint size, GLenum type, GLboolean normalized, std::size_t offset) {
        glEnableVertexAttribArray(attribute);
        glVertexAttribPointer(attribute, size, type, normalized, sizeof(PixelVertex),
                              reinterpret_cast<const void*>(offset));
    };
    // Comes first, because glVertexAttribPointer records the buffer that is bound at that moment.
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    describe(kPosition, 2, GL_FLOAT, GL_FALSE, offsetof(PixelVertex, position));
    describe(kTexturePoint, 2, GL_FLOAT, GL_FALSE, offsetof(PixelVertex, texture));
    describe(kColor, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(PixelVertex, color));
}

}  // namespace engine
