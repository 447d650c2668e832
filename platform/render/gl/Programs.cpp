/*
 * Builds shader programs from source files and keeps them. Programs::Get looks one up by its two
 * file names and its switches, and constructs it if it is new: the switches become #define lines,
 * both stages are compiled behind them, and the program is linked. A file that cannot be read, a
 * stage that does not compile and a link that fails each throw NoGraphicsException.
 */
#include "platform/render/gl/Programs.h"

#include <sstream>

#include "platform/device/Files.h"
#include "platform/diagnostics/Console.h"
#include "platform/render/Graphics.h"

namespace zarn::gl {
namespace {

constexpr int kLongestMessage = 4096;

std::string ReadShader(std::string_view file) {
    const std::filesystem::path path = InstallationFolder() / "platform/render/shaders" / file;
    const std::optional<std::string> source = ReadFile(path);
    if (!source) throw NoGraphicsException("The shader " + path.string() + " cannot be read");
    return *source;
}

std::string Preamble(std::string_view switches) {
    // GLSL wants #version on the first line, so all other text has to follow it.
    std::string preamble = "#version 300 es\nprecision highp float;\n";
    std::istringstream words{std::string(switches)};
    // Blanks only part the words: " HAZE TEXTURED" gives two defines, and an empty text gives
    // none.
    for (std::string word; words >> word;) preamble += "#define " + word + "\n";
    return preamble;
}

void Attach(GLuint program, GLenum stage, std::string_view file, const std::string& preamble) {
    const std::string common = stage == GL_FRAGMENT_SHADER ? ReadShader("Common.glsl") : "";
    const std::string source = preamble + common + "\n#line 1\n" + ReadShader(file);
    const char* const text = source.c_str();
    const GLuint shader = glCreateShader(stage);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);  // it ends with the program

    GLint isCompiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (isCompiled) return;
    char message[kLongestMessage];
    glGetShaderInfoLog(shader, kLongestMessage, nullptr, message);
    throw NoGraphicsException(fmt::format("{}: {}", file, message));
}

}  // namespace

Program::Program(std::string_view vertexFile, std::string_view fragmentFile, std::string_view switches)
    : m_name(glCreateProgram()) {
    const std::string preamble = Preamble(switches);
    Attach(m_name, GL_VERTEX_SHADER, vertexFile, preamble);
    Attach(m_name, GL_FRAGMENT_SHADER, fragmentFile, preamble);
    glLinkProgram(m_name);

    GLint isLinked = 0;
    glGetProgramiv(m_name, GL_LINK_STATUS, &isLinked);
    if (isLinked) return;
    char message[kLongestMessage] = "";
    glGetProgramInfoLog(m_name, kLongestMessage, nullptr, message);
    // The log can be empty even though linking failed; the exception alone would then give no
    // reason.
    if (!*message) Console::Report(LogType::Error, Graphics::kUnexplainedLinkFailure);
    throw NoGraphicsException(fmt::format("{} with {}: {}", vertexFile, fragmentFile, message));
}

const Program& Programs::Get(std::string_view vertexFile, std::string_view fragmentFile,
                             std::string_view switches) {
    const std::string key = fmt::format("{} {} {}", vertexFile, fragmentFile, switches);
    // Nothing is constructed for a known key. std::map leaves its elements in place, so the
    // reference stays good while this Programs lives. The key is plain text: the same switches in
    // another order make a second program.
    return m_programs.try_emplace(key, vertexFile, fragmentFile, switches).first->second;
}

}  // namespace zarn::gl
