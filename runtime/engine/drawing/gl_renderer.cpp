/*
 * Turns a node tree into batches and draws them, after the masks that these batches sample. A
 * frame first checks its textures, and a missing one ends the frame before anything is drawn. Then
 * `drawMasks` fills the mask textures, and `drawBatches` draws the tree's own batches into the
 * window or the off-screen target. The two passes need different blend equations and clear colors,
 * so each pass sets its own before drawing.
 */
#include "engine/drawing/gl_renderer.h"

#include <GLES2/gl2ext.h>
#include <malloc.h>

#include <algorithm>
#include <cstring>
#include <string>

#include "engine/drawing/gl_program.h"

namespace engine {
namespace {

// The feature flags of the shader programs, and their texture units. Each combination of flags has its own program.
constexpr std::size_t kPictured = 1;
constexpr std::size_t kMasked = 2;
constexpr std::size_t kThreshold = 4;
constexpr std::size_t kTinted = 8;
constexpr GLint kPictureUnit = 0;
constexpr GLint kMaskUnit = 1;

// Positions are pixels of the frame. At x 50 in a frame 200 wide, maskAt is 0.25 and the clip
// coordinate is -0.5. A mask is as large as the frame, so maskAt reads the mask at the pixel being
// drawn.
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

// Colors are premultiplied by alpha, so the mask scales all four channels. The threshold turns
// alpha into a new edge: with threshold 0.5, alpha 0.5 gives 0, 0.625 gives 0.5, and 0.75 or more
// gives 1.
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

class GlRenderer::ShaderProgram {
public:
    explicit ShaderProgram(std::size_t features) : program_(kVertexShader, fragmentShaderFor(features)) {
        // The program must be in use here, because glUniform1i sets the uniforms of the current
        // program. A uniform that the chosen features leave out can have location -1, which OpenGL
        // ignores.
        program_.use();
        glUniform1i(program_.uniform("picture"), kPictureUnit);
        glUniform1i(program_.uniform("mask"), kMaskUnit);
        frameSize_ = program_.uniform("frameSize");
        textureSize_ = program_.uniform("textureSize");
        threshold_ = program_.uniform("threshold");
    }

    void use(const RenderState& renderState, Size frame) const {
        program_.use();
        glUniform2f(frameSize_, frame.width, frame.height);
        // Without a texture, a size of 1 keeps the vertex shader from dividing by zero.
        const Size size = renderState.texture ? renderState.texture->size() : Size{1, 1};
        glUniform2f(textureSize_, size.width, size.height);
        glUniform1f(threshold_, renderState.alphaThreshold.value_or(0));
    }

private:
    GlProgram program_;
    GLint frameSize_;
    GLint textureSize_;
    GLint threshold_;
};

GlRenderer::GlRenderer() {
    // Sets a fixed block size above which the allocator returns freed memory to the system. Otherwise the allocator
    // could raise this size after a large picture, and the program would keep the memory of freed pictures.
    mallopt(M_MMAP_THRESHOLD, 2 << 20);
    glEnable(GL_BLEND);
    // Fits premultiplied colors: the source is added as it is, and the target is scaled by 1 minus
    // the source alpha.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    if (extensions && std::strstr(extensions, "GL_EXT_blend_minmax")) maskBlendEquation_ = GL_MAX_EXT;
    // Compiles all programs at the start, because compiling one during the game would cause a visible delay.
    for (std::size_t features = 0; features < shaderPrograms_.size(); ++features) {
        shaderPrograms_[features] = std::make_unique<ShaderProgram>(features);
    }
}

GlRenderer::~GlRenderer() = default;

bool GlRenderer::draw(const Node& root, const Rect& viewport, float pixelsPerPoint) {
    return draw(root, viewport, pixelsPerPoint, 0);
}

Image GlRenderer::renderToImage(const Node& root, Size frameSize, float pixelsPerPoint) {
    if (!offScreenTarget_ || offScreenTarget_->size() != frameSize) offScreenTarget_.emplace(frameSize);
    // A failed draw has started the missing loads, so finishLoading waits for them before the next
    // attempt.
    while (!draw(root, Rect({}, frameSize), pixelsPerPoint, offScreenTarget_->framebuffer()))
        textureCache_.finishLoading();
    const int width = static_cast<int>(frameSize.width);
    const int height = static_cast<int>(frameSize.height);
    Image upsideDown(width, height);
    // Reads the framebuffer that `draw` left bound. OpenGL returns the bottom row first, so in a
    // picture of height 3, row 0 moves to row 2.
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, &upsideDown.at(0, 0));
    Image image(width, height);
    for (int y = 0; y < height; ++y) {
        std::transform(&upsideDown.at(0, y), &upsideDown.at(0, y) + width, &image.at(0, height - 1 - y),
                       [](Color color) { return color.withAlpha(255); });
    }
    return image;
}

bool GlRenderer::draw(const Node& root, const Rect& viewport, float pixelsPerPoint, GLuint buffer) {
    textureCache_.beginFrame(pixelsPerPoint);
    batchBuilder_.buildBatches(root, viewport.size(), pixelsPerPoint);
    bool isComplete = tryLoadTextures(batchBuilder_.batches());
    // The call stands left of &&, so a missing texture does not keep the later masks from starting
    // their loads.
    for (const auto& mask : batchBuilder_.masks()) isComplete = tryLoadTextures(mask.batches) && isComplete;
    if (!isComplete) return false;
    // Counts the calls for masks too. An incomplete frame keeps the count of the frame before.
    drawCallCount_ = 0;
    drawMasks(viewport.size());
    glBlendEquation(GL_FUNC_ADD);
    glClearColor(0, 0, 0, 1);
    vertexBuffer_.update(batchBuilder_.batches());
    drawBatches(buffer, viewport, batchBuilder_.batches(), vertexBuffer_);
    return true;
}

// Checks every texture instead of stopping at the first missing one, so that the missing textures are loaded in
// parallel.
bool GlRenderer::tryLoadTextures(const BatchList& batches) {
    return std::ranges::count_if(batches, [this](const Batch& batch) {
               return batch.renderState.texture &&
                      !textureCache_.tryLoadTexture(*batch.renderState.texture, batch.renderState.mipLevel);
           }) == 0;
}

void GlRenderer::drawMasks(Size frameSize) {
    const auto& neededMasks = batchBuilder_.masks();
    // The masks have one common size, so the first one stands for them all. Entry i holds needed
    // mask i, and surplus entries stay until the size changes.
    if (!masks_.empty() && masks_.front().renderTarget.size() != frameSize) masks_.clear();
    while (masks_.size() < neededMasks.size()) masks_.emplace_back(frameSize);
    glBlendEquation(maskBlendEquation_);
    glClearColor(0, 0, 0, 0);
    std::size_t drawn = 0;
    // Rising depth lets a mask sample another one of lower depth that is already finished. Depths
    // 0, 0 and 2 take three passes, of which the second finds nothing.
    for (int depth = 0; drawn < neededMasks.size(); ++depth) {
        for (std::size_t i = 0; i < neededMasks.size(); ++i) {
            if (neededMasks[i].nestingDepth != depth) continue;
            drawMask(masks_[i], neededMasks[i].batches);
            ++drawn;
        }
    }
}

void GlRenderer::drawMask(Mask& mask, const BatchList& batches) {
    const bool isPlain =
        std::ranges::all_of(batches, [](const Batch& batch) { return batch.renderState == RenderState{}; });
    // Both the old and the new state must be plain, because a mask last drawn with a texture can
    // look different although its vertices are the same. A new mask starts as not plain, so it is
    // cleared even without batches.
    const bool wasPlain = std::exchange(mask.dependsOnlyOnVertices, isPlain);
    const bool hasChanged = mask.vertexBuffer.update(batches);
    if (isPlain && wasPlain && !hasChanged) return;
    drawBatches(mask.renderTarget.framebuffer(), Rect({}, mask.renderTarget.size()), batches, mask.vertexBuffer);
}

void GlRenderer::drawBatches(GLuint buffer, const Rect& viewport, const BatchList& batches,
                             const GlVertexBuffer& vertices) {
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glViewport(static_cast<GLint>(viewport.x), static_cast<GLint>(viewport.y), static_cast<GLsizei>(viewport.width),
               static_cast<GLsizei>(viewport.height));
    // glClear ignores the viewport and clears the whole target.
    glClear(GL_COLOR_BUFFER_BIT);
    vertices.bind();
    // The buffer must hold the vertices of this same list in order: batches of 6 and 3 start at 0
    // and 6.
    GLint first = 0;
    for (const Batch& batch : batches) {
        shaderProgramFor(batch).use(batch.renderState, viewport.size());
        if (batch.renderState.maskIndex) {
            glActiveTexture(GL_TEXTURE0 + kMaskUnit);
            glBindTexture(GL_TEXTURE_2D, masks_[*batch.renderState.maskIndex].renderTarget.texture());
            // Makes the picture unit active again, because the texture cache binds to the active
            // unit.
            glActiveTexture(GL_TEXTURE0 + kPictureUnit);
        }
        if (batch.renderState.texture)
            textureCache_.bind(*batch.renderState.texture, batch.renderState.mipLevel, !batch.isPixelAligned);
        const auto count = static_cast<GLsizei>(batch.vertices.size());
        glDrawArrays(GL_TRIANGLES, first, count);
        first += count;
        ++drawCallCount_;
    }
}

const GlRenderer::ShaderProgram& GlRenderer::shaderProgramFor(const Batch& batch) {
    // The flags form the index into the programs: a texture (1) with a tint (8) selects program 9.
    const std::size_t features = (batch.renderState.texture ? kPictured : 0) |
                                 (batch.renderState.maskIndex ? kMasked : 0) |
                                 (batch.renderState.alphaThreshold ? kThreshold : 0) | (batch.isTinted ? kTinted : 0);
    return *shaderPrograms_[features];
}

}  // namespace engine
