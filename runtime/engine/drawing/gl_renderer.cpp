#include "engine/drawing/gl_renderer.h"

#include <GLES2/gl2ext.h>
#include <malloc.h>

#include <algorithm>
#include <cstring>
#include <string>

#include "engine/drawing/gl_program.h"

namespace engine {
namespace {

// The features of a shader program. There is one program for each combination of these flags.
constexpr std::size_t kPictured = 1;
constexpr std::size_t kMasked = 2;
constexpr std::size_t kThreshold = 4;
constexpr std::size_t kTinted = 8;
constexpr GLint kPictureUnit = 0;
constexpr GLint kMaskUnit = 1;

constexpr char kVertexShader[] = R"(
attribute vec2 position;
attribute vec2 texturePoint;
attribute vec4 color;
uniform vec2 frameSize;
uniform vec2 textureSize;
varying vec2 pictureAt;
varying vec2 maskAt;
varying vec4 tint;
void main() {
    maskAt = position / frameSize;
    pictureAt = texturePoint / textureSize;
    tint = color;
    gl_Position = vec4(maskAt * 2.0 - 1.0, 0.0, 1.0);
}
)";

constexpr char kFragmentShader[] = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
uniform sampler2D picture;
uniform sampler2D mask;
uniform float threshold;
varying vec2 pictureAt;
varying vec2 maskAt;
varying vec4 tint;
void main() {
    vec4 shown = vec4(1.0);
#ifdef TINTED
    shown = tint;
#endif
#ifdef PICTURED
    shown *= texture2D(picture, pictureAt);
#endif
#ifdef THRESHOLD
    shown = vec4(clamp(2.0 * (shown.a - threshold) / (1.0 - threshold), 0.0, 1.0));
#endif
#ifdef MASKED
    shown *= texture2D(mask, maskAt).a;
#endif
    gl_FragColor = shown;
}
)";

std::string fragmentShaderFor(std::size_t features) {
    std::string defines;
    if (features & kPictured) defines += "#define PICTURED\n";
    if (features & kMasked) defines += "#define MASKED\n";
    if (features & kThreshold) defines += "#define THRESHOLD\n";
    if (features & kTinted) defines += "#define TINTED\n";
    return defines + kFragmentShader;
}

}  // namespace

class GlRenderer::Program {
public:
    explicit Program(std::size_t features) : program_(kVertexShader, fragmentShaderFor(features)) {
        program_.use();
        glUniform1i(program_.uniform("picture"), kPictureUnit);
        glUniform1i(program_.uniform("mask"), kMaskUnit);
        frameSize_ = program_.uniform("frameSize");
        textureSize_ = program_.uniform("textureSize");
        threshold_ = program_.uniform("threshold");
    }

    void use(const BatchKind& kind, Size frame) const {
        program_.use();
        glUniform2f(frameSize_, frame.width, frame.height);
        const Size size = kind.texture ? kind.texture->size() : Size{1, 1};
        glUniform2f(textureSize_, size.width, size.height);
        glUniform1f(threshold_, kind.alphaThreshold.value_or(0));
    }

private:
    GlProgram program_;
    GLint frameSize_;
    GLint textureSize_;
    GLint threshold_;
};

GlRenderer::GlRenderer() {
    // Sets a fixed block size above which the allocator returns freed memory to the system. Otherwise the allocator
    // would raise this size after each large picture, and the program would keep the memory of freed pictures.
    mallopt(M_MMAP_THRESHOLD, 2 << 20);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    if (extensions && std::strstr(extensions, "GL_EXT_blend_minmax")) uniting_ = GL_MAX_EXT;
    // Compiles all programs at the start, because compiling one during the game would cause a visible delay.
    for (std::size_t features = 0; features < programs_.size(); ++features) {
        programs_[features] = std::make_unique<Program>(features);
    }
}

GlRenderer::~GlRenderer() = default;

bool GlRenderer::draw(const Node& root, const Rect& frame, float pixelsPerPoint) {
    return draw(root, frame, pixelsPerPoint, 0);
}

Image GlRenderer::picture(const Node& root, Size frame, float pixelsPerPoint) {
    if (!picture_ || picture_->size() != frame) picture_.emplace(frame);
    while (!draw(root, Rect({}, frame), pixelsPerPoint, picture_->buffer())) textures_.finishReading();
    const int width = static_cast<int>(frame.width);
    const int height = static_cast<int>(frame.height);
    Image upsideDown(width, height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, &upsideDown.at(0, 0));
    Image image(width, height);
    for (int y = 0; y < height; ++y) {
        std::transform(&upsideDown.at(0, y), &upsideDown.at(0, y) + width, &image.at(0, height - 1 - y),
                       [](Color color) { return color.withAlpha(255); });
    }
    return image;
}

bool GlRenderer::draw(const Node& root, const Rect& frame, float pixelsPerPoint, GLuint buffer) {
    textures_.beginFrame(pixelsPerPoint);
    batcher_.gather(root, frame.size(), pixelsPerPoint);
    bool isComplete = hasPicturesOf(batcher_.batches());
    for (const auto& mask : batcher_.masks()) isComplete = hasPicturesOf(mask.batches) && isComplete;
    if (!isComplete) return false;
    drawCalls_ = 0;
    drawMasks(frame.size());
    glBlendEquation(GL_FUNC_ADD);
    glClearColor(0, 0, 0, 1);
    vertices_.take(batcher_.batches());
    fill(buffer, frame, batcher_.batches(), vertices_);
    return true;
}

// Checks every texture instead of stopping at the first missing one, so that the missing textures are loaded in
// parallel.
bool GlRenderer::hasPicturesOf(const Batches& batches) {
    return std::ranges::count_if(batches, [this](const Batch& batch) {
               return batch.kind.texture && !textures_.isHere(*batch.kind.texture, batch.kind.halvings);
           }) == 0;
}

void GlRenderer::drawMasks(Size frame) {
    const auto& wanted = batcher_.masks();
    if (!masks_.empty() && masks_.front().picture.size() != frame) masks_.clear();
    while (masks_.size() < wanted.size()) masks_.emplace_back(frame);
    glBlendEquation(uniting_);
    glClearColor(0, 0, 0, 0);
    std::size_t drawn = 0;
    for (int depth = 0; drawn < wanted.size(); ++depth) {
        for (std::size_t i = 0; i < wanted.size(); ++i) {
            if (wanted[i].depth != depth) continue;
            drawMask(masks_[i], wanted[i].batches);
            ++drawn;
        }
    }
}

void GlRenderer::drawMask(Mask& mask, const Batches& batches) {
    const bool isPlain = std::ranges::all_of(batches, [](const Batch& batch) { return batch.kind == BatchKind{}; });
    const bool wasPlain = std::exchange(mask.isPlain, isPlain);
    const bool hasChanged = mask.vertices.take(batches);
    if (isPlain && wasPlain && !hasChanged) return;
    fill(mask.picture.buffer(), Rect({}, mask.picture.size()), batches, mask.vertices);
}

void GlRenderer::fill(GLuint buffer, const Rect& frame, const Batches& batches, const GlVertices& vertices) {
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glViewport(static_cast<GLint>(frame.x), static_cast<GLint>(frame.y), static_cast<GLsizei>(frame.width),
               static_cast<GLsizei>(frame.height));
    glClear(GL_COLOR_BUFFER_BIT);
    vertices.bind();
    GLint first = 0;
    for (const Batch& batch : batches) {
        programFor(batch).use(batch.kind, frame.size());
        if (batch.kind.mask) {
            glActiveTexture(GL_TEXTURE0 + kMaskUnit);
            glBindTexture(GL_TEXTURE_2D, masks_[*batch.kind.mask].picture.texture());
            glActiveTexture(GL_TEXTURE0 + kPictureUnit);
        }
        if (batch.kind.texture) textures_.bind(*batch.kind.texture, batch.kind.halvings, !batch.isExact);
        const auto count = static_cast<GLsizei>(batch.vertices.size());
        glDrawArrays(GL_TRIANGLES, first, count);
        first += count;
        ++drawCalls_;
    }
}

const GlRenderer::Program& GlRenderer::programFor(const Batch& batch) {
    const std::size_t features = (batch.kind.texture ? kPictured : 0) | (batch.kind.mask ? kMasked : 0) |
                                 (batch.kind.alphaThreshold ? kThreshold : 0) | (batch.isTinted ? kTinted : 0);
    return *programs_[features];
}

}  // namespace engine
