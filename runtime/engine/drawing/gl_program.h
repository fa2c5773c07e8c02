#pragma once

#include <GLES2/gl2.h>

#include <string>

// A linked pair of a vertex and a fragment shader, with the attributes of GlVertexBuffer. Needs a current OpenGL
// context from its construction to its destruction.
namespace engine {

class GlProgram {
public:
    // Writes compiler errors to the device log.
    GlProgram(const std::string& vertexShader, const std::string& fragmentShader);
    ~GlProgram() { glDeleteProgram(programId_); }
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    bool isLinked() const;
    void use() const { glUseProgram(programId_); }
    GLint uniform(const char* name) const { return glGetUniformLocation(programId_, name); }

private:
    GLuint programId_;
};

}  // namespace engine
