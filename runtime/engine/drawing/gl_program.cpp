/*
 * Compiles and links a shader pair without stopping at a failure: `compile` logs the message and
 * still returns the shader, and `isLinked` tells afterwards whether the program can be used.
 */
#include "engine/drawing/gl_program.h"

#include "engine/device/device_log.h"
#include "engine/drawing/gl_render_target.h"

namespace engine {
namespace {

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

}  // namespace

GlProgram::GlProgram(const std::string& vertexShader, const std::string& fragmentShader)
    : programId_(glCreateProgram()) {
    for (const GLuint shader : {compile(GL_VERTEX_SHADER, vertexShader), compile(GL_FRAGMENT_SHADER, fragmentShader)}) {
        glAttachShader(programId_, shader);
        // OpenGL only marks the shader here and frees it once the program no longer has it
        // attached.
        glDeleteShader(shader);
    }
    // Attribute numbers take effect at the next link, so they are set before glLinkProgram. They
    // must match the numbers that GlVertexBuffer::bind uses.
    glBindAttribLocation(programId_, GlVertexBuffer::kPosition, "position");
    glBindAttribLocation(programId_, GlVertexBuffer::kTexturePoint, "texturePoint");
    glBindAttribLocation(programId_, GlVertexBuffer::kColor, "color");
    glLinkProgram(programId_);
}

bool GlProgram::isLinked() const {
    GLint isGood = 0;
    glGetProgramiv(programId_, GL_LINK_STATUS, &isGood);
    return isGood;
}

}  // namespace engine
