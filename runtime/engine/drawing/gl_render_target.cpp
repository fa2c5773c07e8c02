/*
 * Sets up an off-screen texture with its framebuffer, and fills a vertex buffer from batches.
 * `update` keeps a copy of the uploaded vertices, which `containsVerticesOf` compares with the
 * next batches to save an upload when nothing changed. `bind` must run before drawing, since it
 * selects the buffer and describes the layout of PixelVertex to OpenGL.
 */
#include "engine/drawing/gl_render_target.h"

#include <cstddef>
#include <cstring>

namespace engine {

GlRenderTarget::GlRenderTarget(Size size) : size_(size) {
    glGenTextures(1, &texture_);
    glBindTexture(GL_TEXTURE_2D, texture_);
    // No smoothing is needed, because the renderer reads every pixel at the position where it was drawn.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // The null pointer reserves memory without setting pixels, so the target has to be cleared or
    // drawn over before it is read.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, static_cast<GLsizei>(size.width), static_cast<GLsizei>(size.height), 0,
                 GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glGenFramebuffers(1, &framebuffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0);
}

GlRenderTarget::~GlRenderTarget() {
    glDeleteFramebuffers(1, &framebuffer_);
    glDeleteTextures(1, &texture_);
}

bool GlVertexBuffer::containsVerticesOf(const BatchList& batches) const {
    std::span<const PixelVertex> rest = uploadedVertices_;
    for (const Batch& batch : batches) {
        const std::span vertices = batch.vertices;
        // Must precede memcmp, which would otherwise read past the end of the remaining vertices.
        if (vertices.size() > rest.size()) return false;
        if (std::memcmp(vertices.data(), rest.data(), vertices.size_bytes()) != 0) return false;
        rest = rest.subspan(vertices.size());
    }
    return rest.empty();
}

bool GlVertexBuffer::update(const BatchList& batches) {
    if (containsVerticesOf(batches)) return false;
    uploadedVertices_.clear();
    for (const Batch& batch : batches)
        uploadedVertices_.insert(uploadedVertices_.end(), batch.vertices.begin(), batch.vertices.end());
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(std::span(uploadedVertices_).size_bytes()),
                 uploadedVertices_.data(), GL_STREAM_DRAW);
    return true;
}

void GlVertexBuffer::bind() const {
    const auto describe = [](GLuint attribute, GLint size, GLenum type, GLboolean normalized, std::size_t offset) {
        glEnableVertexAttribArray(attribute);
        // With a buffer bound, the last argument is a byte offset into it instead of an address.
        glVertexAttribPointer(attribute, size, type, normalized, sizeof(PixelVertex),
                              reinterpret_cast<const void*>(offset));
    };
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    describe(kPosition, 2, GL_FLOAT, GL_FALSE, offsetof(PixelVertex, position));
    describe(kTexturePoint, 2, GL_FLOAT, GL_FALSE, offsetof(PixelVertex, texture));
    // Normalizing maps the bytes 0 to 255 onto 0.0 to 1.0, so 51 arrives in the shader as 0.2.
    describe(kColor, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(PixelVertex, color));
}

}  // namespace engine
