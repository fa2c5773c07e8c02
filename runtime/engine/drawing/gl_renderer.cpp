#include "engine/drawing/gl_renderer.h"

#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <numeric>
#include <string>

#include "engine/device/device_log.h"
#include "engine/drawing/drawing.h"

namespace engine {
namespace {

enum Attribute : GLuint { kPosition, kTexturePoint, kColor };
// Together they say which program a batch needs.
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

GLuint compile(GLenum kind, const std::string& source) {
    const GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (!isGood) {
        char message[1000] = {};
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        writeDeviceLog(LogPriority::Error, "engine", message);
    }
    return shader;
}

std::size_t countOf(const std::vector<Batch>& batches) {
    return std::accumulate(batches.begin(), batches.end(), std::size_t{0},
                           [](std::size_t sum, const Batch& batch) { return sum + batch.vertices.size(); });
}

void upload(const std::vector<Batch>& batches, std::size_t& vertex) {
    for (const Batch& batch : batches) {
        glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(vertex * sizeof(PixelVertex)),
                        static_cast<GLsizeiptr>(batch.vertices.size() * sizeof(PixelVertex)), batch.vertices.data());
        vertex += batch.vertices.size();
    }
}

void describeVertices() {
    const auto describe = [](GLuint attribute, GLint size, GLenum type, GLboolean normalized, std::size_t offset) {
        glEnableVertexAttribArray(attribute);
        glVertexAttribPointer(attribute, size, type, normalized, sizeof(PixelVertex),
                              reinterpret_cast<const void*>(offset));
    };
    describe(kPosition, 2, GL_FLOAT, GL_FALSE, offsetof(PixelVertex, position));
    describe(kTexturePoint, 2, GL_FLOAT, GL_FALSE, offsetof(PixelVertex, texture));
    describe(kColor, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(PixelVertex, color));
}

}  // namespace

class GlRenderer::Program {
public:
    Program(std::size_t features, int width, int height) : name_(glCreateProgram()) {
        std::string defines;
        if (features & kPictured) defines += "#define PICTURED\n";
        if (features & kMasked) defines += "#define MASKED\n";
        if (features & kThreshold) defines += "#define THRESHOLD\n";
        if (features & kTinted) defines += "#define TINTED\n";
        const GLuint shaders[] = {compile(GL_VERTEX_SHADER, kVertexShader),
                                  compile(GL_FRAGMENT_SHADER, defines + kFragmentShader)};
        for (const GLuint shader : shaders) {
            glAttachShader(name_, shader);
            glDeleteShader(shader);
        }
        glBindAttribLocation(name_, kPosition, "position");
        glBindAttribLocation(name_, kTexturePoint, "texturePoint");
        glBindAttribLocation(name_, kColor, "color");
        glLinkProgram(name_);
        glUseProgram(name_);
        glUniform2f(uniform("frameSize"), static_cast<GLfloat>(width), static_cast<GLfloat>(height));
        glUniform1i(uniform("picture"), kPictureUnit);
        glUniform1i(uniform("mask"), kMaskUnit);
        textureSize_ = uniform("textureSize");
        threshold_ = uniform("threshold");
    }
    ~Program() { glDeleteProgram(name_); }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    void use(const BatchKind& kind) const {
        glUseProgram(name_);
        const Size size = kind.texture ? kind.texture->size() : Size{1, 1};
        glUniform2f(textureSize_, size.width, size.height);
        glUniform1f(threshold_, kind.alphaThreshold.value_or(0));
    }

private:
    GLint uniform(const char* name) const { return glGetUniformLocation(name_, name); }

    GLuint name_;
    GLint textureSize_;
    GLint threshold_;
};

GlRenderer::GlRenderer(Size frame) : width_(static_cast<int>(frame.width)), height_(static_cast<int>(frame.height)) {
    glGenBuffers(1, &vertices_);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    if (extensions && std::strstr(extensions, "GL_EXT_blend_minmax")) uniting_ = GL_MAX_EXT;
    glViewport(0, 0, width_, height_);
}

GlRenderer::~GlRenderer() {
    if (picture_) masks_.push_back(*picture_);
    for (const Target& target : masks_) {
        glDeleteFramebuffers(1, &target.buffer);
        glDeleteTextures(1, &target.texture);
    }
    glDeleteBuffers(1, &vertices_);
}

void GlRenderer::draw(const Node& root, float pixelsPerPoint) { draw(root, pixelsPerPoint, 0); }

Image GlRenderer::picture(const Node& root, float pixelsPerPoint) {
    if (!picture_) picture_ = makeTarget();
    draw(root, pixelsPerPoint, picture_->buffer);
    Image upsideDown(width_, height_);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, &upsideDown.at(0, 0));
    Image image(width_, height_);
    for (int y = 0; y < height_; ++y) {
        std::transform(&upsideDown.at(0, y), &upsideDown.at(0, y) + width_, &image.at(0, height_ - 1 - y),
                       [](Color color) { return color.withAlpha(255); });
    }
    return image;
}

void GlRenderer::draw(const Node& root, float pixelsPerPoint, GLuint buffer) {
    textures_.forgetUnused();
    Batcher batcher({static_cast<float>(width_), static_cast<float>(height_)}, pixelsPerPoint);
    drawTree(root, batcher);

    std::size_t count = countOf(batcher.batches());
    for (const auto& mask : batcher.masks()) count += countOf(mask.batches);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(PixelVertex)), nullptr, GL_STREAM_DRAW);
    describeVertices();
    while (masks_.size() < batcher.masks().size()) masks_.push_back(makeTarget());

    drawCalls_ = 0;
    std::size_t vertex = 0;
    std::vector<std::size_t> order(batcher.masks().size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](std::size_t a, std::size_t b) { return batcher.masks()[a].depth < batcher.masks()[b].depth; });
    glBlendEquation(uniting_);
    glClearColor(0, 0, 0, 0);
    for (const std::size_t i : order) fill(masks_[i].buffer, batcher.masks()[i].batches, vertex);
    glBlendEquation(GL_FUNC_ADD);
    glClearColor(0, 0, 0, 1);
    fill(buffer, batcher.batches(), vertex);
}

void GlRenderer::fill(GLuint buffer, const std::vector<Batch>& batches, std::size_t& vertex) {
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glClear(GL_COLOR_BUFFER_BIT);
    std::size_t first = vertex;
    upload(batches, vertex);
    for (const Batch& batch : batches) {
        programFor(batch).use(batch.kind);
        if (batch.kind.mask) {
            glActiveTexture(GL_TEXTURE0 + kMaskUnit);
            glBindTexture(GL_TEXTURE_2D, masks_[*batch.kind.mask].texture);
        }
        glActiveTexture(GL_TEXTURE0 + kPictureUnit);
        if (batch.kind.texture) textures_.bind(*batch.kind.texture, batch.kind.halvings, !batch.isExact);
        glDrawArrays(GL_TRIANGLES, static_cast<GLint>(first), static_cast<GLsizei>(batch.vertices.size()));
        first += batch.vertices.size();
        ++drawCalls_;
    }
}

const GlRenderer::Program& GlRenderer::programFor(const Batch& batch) {
    const std::size_t features = (batch.kind.texture ? kPictured : 0) | (batch.kind.mask ? kMasked : 0) |
                                 (batch.kind.alphaThreshold ? kThreshold : 0) | (batch.isTinted ? kTinted : 0);
    auto& program = programs_[features];
    if (!program) program = std::make_unique<Program>(features, width_, height_);
    return *program;
}

GlRenderer::Target GlRenderer::makeTarget() const {
    Target target;
    glActiveTexture(GL_TEXTURE0 + kPictureUnit);
    glGenTextures(1, &target.texture);
    glBindTexture(GL_TEXTURE_2D, target.texture);
    // Read pixel by pixel, in the place where it was drawn.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width_, height_, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glGenFramebuffers(1, &target.buffer);
    glBindFramebuffer(GL_FRAMEBUFFER, target.buffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.texture, 0);
    return target;
}

}  // namespace engine
