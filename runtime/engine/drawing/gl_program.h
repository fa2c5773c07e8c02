#pragma once

#include <GLES2/gl2.h>

#include <string>

// Two shaders, linked, with the attributes of GlVertices. It needs a current context all its life.
namespace engine {

class GlProgram {
public:
    // What the compiler finds fault with goes to the device's log.
    GlProgram(const std::string& vertexShader, const std::string& fragmentShader);
    ~GlProgram() { glDeleteProgram(name_); }
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    bool isLinked() const;
    void use() const { glUseProgram(name_); }
    GLint uniform(const char* name) const { return glGetUniformLocation(name_, name); }

private:
    GLuint name_;
};

}  // namespace engine
