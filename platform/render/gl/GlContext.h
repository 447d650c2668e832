/*
 * Ties OpenGL's object names to the lifetimes of C++ objects and declares how to get a context
 * without a display. Object calls the two functions it is given to make and delete its name, so
 * both its beginning and its end need a current context. It can be moved but not copied.
 */
#pragma once
#include <GLES3/gl3.h>

#include <utility>

namespace zarn::gl {

/// Makes the process's context without a display current. Throws NoGraphicsException.
void UseContextWithoutDisplay();
bool IsSoftwareContext();

/// Owns one of OpenGL's numbered objects.
template <void (*Make)(GLsizei, GLuint*), void (*Delete)(GLsizei, const GLuint*)>
class Object {
 public:
    Object() { Make(1, &m_name); }
    // The source is left with 0, which OpenGL's delete functions ignore.
    Object(Object&& other) noexcept : m_name(std::exchange(other.m_name, 0)) {}
    Object& operator=(Object&& other) noexcept {
        // The old name passes to `other` and is deleted together with it.
        std::swap(m_name, other.m_name);
        return *this;
    }
    ~Object() { Delete(1, &m_name); }

    operator GLuint() const { return m_name; }

 private:
    GLuint m_name = 0;
};

using Buffer = Object<glGenBuffers, glDeleteBuffers>;
using VertexArray = Object<glGenVertexArrays, glDeleteVertexArrays>;
using TextureObject = Object<glGenTextures, glDeleteTextures>;
using Framebuffer = Object<glGenFramebuffers, glDeleteFramebuffers>;
using Renderbuffer = Object<glGenRenderbuffers, glDeleteRenderbuffers>;

}  // namespace zarn::gl
