#pragma once
#include <boost/unordered/unordered_flat_map.hpp>
#include <map>
#include <string>
#include <string_view>

#include "platform/math/Math.h"
#include "platform/render/gl/GlContext.h"

namespace zarn::gl {

/// A vertex and a fragment shader, linked. Setting a value that they do not have does nothing.
class Program {
 public:
    /// Takes the names of files in platform/render/shaders, and the words to define, with blanks between
    /// them. Throws NoGraphicsException with the compiler's message.
    Program(std::string_view vertexFile, std::string_view fragmentFile, std::string_view switches);
    ~Program() { glDeleteProgram(m_name); }
    Program(const Program&) = delete;

    void Use() const { glUseProgram(m_name); }

    // For the program in use.
    void Set(const char* name, float value) const { glUniform1f(Find(name), value); }
    void Set(const char* name, Vector3 value) const { glUniform3fv(Find(name), 1, &value.x); }
    void Set(const char* name, Vector4 value) const { glUniform4fv(Find(name), 1, &value.x); }
    void Set(const char* name, const Matrix& value) const {
        glUniformMatrix4fv(Find(name), 1, GL_FALSE, &value[0].x);
    }
    void SetTextureUnit(const char* name, int unit) const { glUniform1i(Find(name), unit); }

 private:
    /// Asks the driver once for each name, which must be a literal.
    GLint Find(const char* name) const {
        const auto [known, isNew] = m_locations.try_emplace(name);
        if (isNew) known->second = glGetUniformLocation(m_name, name);
        return known->second;
    }

    GLuint m_name;
    mutable boost::unordered_flat_map<const char*, GLint> m_locations;
};

/// Compiles each program when it is first asked for.
class Programs {
 public:
    const Program& Get(std::string_view vertexFile, std::string_view fragmentFile,
                       std::string_view switches = "");

 private:
    std::map<std::string, Program> m_programs;
};

}  // namespace zarn::gl
