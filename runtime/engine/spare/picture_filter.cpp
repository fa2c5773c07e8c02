/*
 * Runs a picture through a fragment shader: uploads it to one render target, draws a rectangle
 * over the whole of a second one with the shader, and reads that back. The GL calls act on
 * whatever program, texture and framebuffer are bound at the time, so their order matters.
 */
#include "engine/spare/picture_filter.h"

#include "engine/drawing/gl_program.h"
#include "engine/drawing/gl_render_target.h"

namespace engine {
namespace {

// Maps the corners from 0..1 to -1..1, so (0, 1) goes to (-1, 1). The first row of the picture is
// drawn at the lower edge and also read back first, so nothing is flipped.
constexpr char kVertexShader[] = R"(
attribute vec2 position;
varying vec2 pictureAt;
void main() {
    pictureAt = position;
    gl_Position = vec4(position * 2.0 - 1.0, 0.0, 1.0);
}
)";

void setUniform(GLint place, int value) { glUniform1i(place, value); }
void setUniform(GLint place, Vec2 value) { glUniform2f(place, value.x, value.y); }
void setUniform(GLint place, const std::vector<float>& values) {
    glUniform1fv(place, static_cast<GLsizei>(values.size()), values.data());
}

// Enables blending again at the end, because the renderer expects it. The renderer resets the other changes itself.
void drawEveryPixel() {
    constexpr GLfloat kCorners[] = {0, 0, 1, 0, 0, 1, 1, 1};
    // Without a bound buffer, GL takes the pointer below as an address in memory, not as an
    // offset.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glDisableVertexAttribArray(GlVertexBuffer::kTexturePoint);
    glDisableVertexAttribArray(GlVertexBuffer::kColor);
    glEnableVertexAttribArray(GlVertexBuffer::kPosition);
    glVertexAttribPointer(GlVertexBuffer::kPosition, 2, GL_FLOAT, GL_FALSE, 0, kCorners);
    // Blending would mix the shader's output with the old content of the target.
    glDisable(GL_BLEND);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    glEnable(GL_BLEND);
}

}  // namespace

std::optional<Image> PictureFilter::apply(const Image& source) const {
    const bool hasContext = glGetString(GL_VERSION) != nullptr;
    if (!hasContext || source.pixels().empty()) return std::nullopt;
    const GlProgram program(kVertexShader, fragmentShader);
    if (!program.isLinked()) return std::nullopt;
    program.use();
    for (const auto& [name, value] : uniforms) {
        std::visit([place = program.uniform(name.c_str())](const auto& held) { setUniform(place, held); }, value);
    }

    const int width = source.width();
    const int height = source.height();
    const Size size{static_cast<float>(width), static_cast<float>(height)};
    const GlRenderTarget from(size);
    // Writes into the bound texture, so it has to come before `into` is created.
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, source.pixels().data());
    const GlRenderTarget into(size);
    glBindTexture(GL_TEXTURE_2D, from.texture());
    glViewport(0, 0, width, height);
    drawEveryPixel();

    Image result(width, height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, &result.at(0, 0));
    return result;
}

}  // namespace engine
