/*
 * Compiles two shaders, attaches them to a program that the caller owns, fixes the attribute
 * locations and links. Errors are looked for only after the link, working back from a failed
 * program to the stage that caused it. The shader objects belong to this code and are released
 * when LinkProgram returns.
 */
#include "gl2/graphics/ProgramLinker.h"

#include "core/diagnostics/Trace.h"
#include "gl2/graphics/GLName.h"

namespace morvik::tilano::gl {
namespace {

// Shaders and programs are asked alike, through different functions.
using GetParameter = decltype(&glGetShaderiv);
using GetInfoLog = decltype(&glGetShaderInfoLog);

GLint Ask(GetParameter getParameter, GLuint object, GLenum parameter) {
    GLint value = 0;
    getParameter(object, parameter, &value);
    return value;
}

std::string ReadLog(GetParameter getParameter, GetInfoLog getInfoLog, GLuint object) {
    // GL's length counts the closing zero, while the length written back does not: a message of 20
    // characters asks for 21 and is cut to 20. Without a log both are 0.
    std::string log(Ask(getParameter, object, GL_INFO_LOG_LENGTH), '\0');
    GLsizei length = 0;
    getInfoLog(object, static_cast<GLsizei>(log.size()), &length, log.data());
    log.resize(length);
    return log;
}

GLName AttachShader(GLuint program, GLenum stage, Texts source) {
    GLName shader = CreateShader(stage);
    // Null in place of the lengths tells GL that each text ends with a zero.
    glShaderSource(shader.Get(), static_cast<GLsizei>(source.size()), source.data(), nullptr);
    glCompileShader(shader.Get());
    glAttachShader(program, shader.Get());
    return shader;
}

// Empty for a shader that compiled, even with warnings.
std::string GetCompileErrors(GLuint shader) {
    return Ask(glGetShaderiv, shader, GL_COMPILE_STATUS) ? "" : ReadLog(glGetShaderiv, glGetShaderInfoLog, shader);
}

bool CompileCheck(GLuint program, GLuint vertexShader, GLuint fragmentShader) {
    // A linked program needs no further questions, so the shaders' status and logs are read only
    // after a failure.
    if (IsLinked(program)) {
        return true;
    }
    // Stages are asked in the order of their work, and only the first that has something to say is
    // traced, as a shader that did not compile also makes the link fail.
    if (const std::string vertexLog = GetCompileErrors(vertexShader); !vertexLog.empty()) {
        Debug::Trace(TraceLevel::Error, "Compiling vertex shader failed:\n%s\n", vertexLog);
    } else if (const std::string fragmentLog = GetCompileErrors(fragmentShader); !fragmentLog.empty()) {
        Debug::Trace(TraceLevel::Error, "Compiling fragment shader failed:\n%s\n", fragmentLog);
    } else if (const std::string programLog = GetProgramLog(program); !programLog.empty()) {
        Debug::Trace(TraceLevel::Error, "glLinkProgram failed:\n%s\n", programLog);
    }
    return false;
}

}

// GL keeps the shaders, although they are released here, for as long as the program has them attached.
bool LinkProgram(GLuint program, Texts vertexShader, Texts fragmentShader, Texts attributes) {
    const GLName vertex = AttachShader(program, GL_VERTEX_SHADER, vertexShader);
    const GLName fragment = AttachShader(program, GL_FRAGMENT_SHADER, fragmentShader);
    for (GLuint location = 0; location < attributes.size(); ++location) {
        // Skipped names still use up their index: {"a", "", "b"} binds a to 0 and b to 2. Bindings
        // take effect at the next link, so they must precede it.
        if (*attributes[location]) {
            glBindAttribLocation(program, location, attributes[location]);
        }
    }
    glLinkProgram(program);
    return CompileCheck(program, vertex.Get(), fragment.Get());
}

bool IsLinked(GLuint program) {
    return Ask(glGetProgramiv, program, GL_LINK_STATUS) == GL_TRUE;
}

std::string GetProgramLog(GLuint program) {
    return ReadLog(glGetProgramiv, glGetProgramInfoLog, program);
}

}
