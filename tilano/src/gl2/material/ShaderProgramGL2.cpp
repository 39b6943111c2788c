/*
 * Turns stored sources or a stored binary into a linked GL program and manages its use while
 * drawing. Compile tries the binary first and falls back to the sources, after which it stores a
 * new binary if GL can give one. Uniform locations and texture units are cached per linked
 * program, so Cleanup drops them together with it. Bind must come before SetSampler, whose uniform
 * writes go to the program in use.
 */
#include "gl2/material/ShaderProgramGL2.h"

#include "core/diagnostics/Trace.h"
#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/ProgramLinker.h"
#include "platform/Egl.h"

#include <GLES2/gl2ext.h>

#include <algorithm>

namespace morvik::tilano {
namespace {

// Without a device the answer is no, and programs are then linked from source with no binary kept.
bool HasProgramBinaries() {
    const GraphicsDeviceGL2* device = GraphicsDeviceGL2::GetGraphicsDevice();
    return device && device->IsExtensionSupported("GL_OES_get_program_binary");
}

}

// Only what outlives a GL context is registered. The program name, uniform locations and sampler
// units are rebuilt after each Compile.
ShaderProgramGL2::ShaderProgramGL2() : Asset("ShaderProgramGL2") {
    m_properties.Register("CompiledShader", &CompiledShader);
    m_properties.Register("VertexAttributes", &VertexAttributes);
    m_properties.Register("ShaderFormat", &ShaderFormat);
    m_properties.Register("VertexSource", &VertexSource);
    m_properties.Register("FragmentSource", &FragmentSource);
}

// The separator keeps pairs apart that would otherwise join to the same text, such as "ab" with
// "c" and "a" with "bc".
uint32_t ShaderProgramGL2::GenerateID(const String& vertexSource, const String& fragmentSource) {
    return (vertexSource + u":" + fragmentSource).Hash();
}

void ShaderProgramGL2::SetSource(ShaderType::Enum type, const String& source) {
    (type == ShaderType::Vertex ? VertexSource : FragmentSource) = source;
}

void ShaderProgramGL2::SetVertexAttributeIndex(const String& name, uint32_t location) {
    // The index is the location. Setting location 3 in an empty list makes four entries, of which
    // 0 to 2 have empty names and count as unused. The sum is widened first so that the largest
    // location does not wrap to 0. If the list cannot grow, the name is not recorded.
    List<String>& attributes = VertexAttributes.Reference();
    if (location < attributes.size() || attributes.resize(size_t{location} + 1)) {
        attributes[location] = name;
    }
}

uint32_t ShaderProgramGL2::GetAttributeLocation(const String& name) const {
    const List<String>& attributes = VertexAttributes.Value();
    const auto* found = std::ranges::find(attributes, name);
    return found == attributes.end() ? kNoAttribute : static_cast<uint32_t>(found - attributes.begin());
}

// ---- Compiling

bool ShaderProgramGL2::Compile() {
    // Whatever was linked before goes first, since its cached locations mean nothing to the new
    // program. After a failure m_program is therefore empty and IsCompiled() says false.
    Cleanup();
    GLName program = gl::CreateProgram();
    const bool hasBinaries = HasProgramBinaries();
    m_restored = hasBinaries && RestoreBinary(program.Get());
    if (!m_restored) {
        if (!LinkSources(program.Get())) {
            return false;
        }
        if (hasBinaries) {
            KeepBinary(program.Get());
        }
    }
    // Handed over only once linked; on the early return above, the local name still owns the
    // program.
    m_program = std::move(program);
    m_samplerLocations.resize(gl::GetInteger(GL_MAX_TEXTURE_IMAGE_UNITS));
    // One entry per texture unit, all free until SetSampler claims them in order.
    std::ranges::fill(m_samplerLocations, kFreeUnit);
    return true;
}

bool ShaderProgramGL2::RestoreBinary(GLuint program) const {
    const Binary& binary = CompiledShader.Value();
    if (binary.empty()) {
        return false;
    }
    const auto restore = reinterpret_cast<PFNGLPROGRAMBINARYOESPROC>(eglGetProcAddress("glProgramBinaryOES"));
    const auto length = static_cast<GLint>(binary.size());
    // Both checks are needed: GL can accept the call without an error and still leave the program
    // unlinked, for instance when the driver no longer takes this binary. The caller then links
    // the sources into the same program.
    if (gl::Succeeds([&] { restore(program, ShaderFormat.Value(), binary.data(), length); }) && gl::IsLinked(program)) {
        return true;
    }
    if (const std::string log = gl::GetProgramLog(program); !log.empty()) {
        Debug::Trace(TraceLevel::Warning, "glProgramBinaryOES failed: %s\n", log);
    }
    return false;
}

bool ShaderProgramGL2::LinkSources(GLuint program) const {
    if (VertexSource.Value().empty() || FragmentSource.Value().empty()) {
        return false;
    }
    std::vector<std::string> names;
    // Empty names are kept, because the position in the array is the attribute's location.
    for (const String& name : VertexAttributes.Value()) {
        names.push_back(name.ToStdString());
    }
    // These pointers lead into the strings of names, so they are taken only when that vector has
    // stopped growing, and it must outlive the link call.
    std::vector<const char*> attributes(names.size());
    std::ranges::transform(names, attributes.begin(), &std::string::c_str);

    const std::string vertex = VertexSource.Value().ToStdString();
    const std::string fragment = FragmentSource.Value().ToStdString();
    return gl::LinkProgram(program, std::array{vertex.c_str()}, std::array{fragment.c_str()}, attributes);
}

void ShaderProgramGL2::KeepBinary(GLuint program) {
    GLint length = 0;
    glGetProgramiv(program, GL_PROGRAM_BINARY_LENGTH_OES, &length);
    Binary binary;
    if (length > 0 && binary.Allocate(length)) {
        const auto read = reinterpret_cast<PFNGLGETPROGRAMBINARYOESPROC>(eglGetProcAddress("glGetProgramBinaryOES"));
        // The format is written together with the binary and is needed to restore it, so the two
        // must stay a pair.
        if (!gl::Succeeds(
                [&] { read(program, length, nullptr, &ShaderFormat.Reference(), binary.WritablePointer()); })) {
            binary.Clear();
        }
    }
    // Also done when nothing could be read: the empty binary replaces one that GL has just
    // refused, and the library leaves such a program out of the cache.
    SetBinary(binary);
}

void ShaderProgramGL2::Cleanup() {
    m_program.Reset();
    m_uniformLocations.RemoveAll();
    m_samplerLocations.clear();
}

// ---- Drawing with it

void ShaderProgramGL2::Bind() {
    // Repeated calls cost nothing. The flag knows only this program, so it has to be unbound
    // before another takes its place, or the next Bind would skip glUseProgram.
    if (!std::exchange(m_bound, true)) {
        glUseProgram(m_program.Get());
        ForEachAttribute(glEnableVertexAttribArray);
    }
}

void ShaderProgramGL2::Unbind() {
    // The program stays current in GL; only its attribute arrays are switched off, so that they do
    // not stay enabled for a program that uses fewer.
    if (std::exchange(m_bound, false)) {
        ForEachAttribute(glDisableVertexAttribArray);
    }
}

void ShaderProgramGL2::ForEachAttribute(void (*apply)(GLuint)) const {
    const List<String>& attributes = VertexAttributes.Value();
    for (GLuint location = 0; location < attributes.size(); ++location) {
        if (!attributes[location].empty()) {
            apply(location);
        }
    }
}

GLint ShaderProgramGL2::GetUniformLocation(const String& name) {
    if (const GLint* known = m_uniformLocations.Find(name)) {
        return *known;
    }
    const GLint location = glGetUniformLocation(m_program.Get(), name.ToStdString().c_str());
    // A result of -1 is remembered as well, which spares asking GL again for a name that the
    // program does not use.
    m_uniformLocations.SetAt(name, location);
    return location;
}

void ShaderProgramGL2::SetSampler(GLint location, GLuint texture, GLenum target, TextureWrapMode wrapS,
                                  TextureWrapMode wrapT) {
    // Units are claimed from the front, so a free one is reached only after those already held.
    // With samplers at locations 5 and 9, the first gets unit 0 and the second unit 1; a later
    // call for 5 finds unit 0 again.
    GLint* holder =
        std::ranges::find_if(m_samplerLocations, [=](GLint held) { return held == location || held == kFreeUnit; });
    if (holder == m_samplerLocations.end()) {
        Debug::Trace(TraceLevel::Error, "Maximum number of texture units exceeded!\n");
        return;
    }
    const auto unit = static_cast<GLint>(holder - m_samplerLocations.begin());
    // The program remembers the unit of its sampler, so the uniform is written only when the unit
    // is first claimed.
    if (std::exchange(*holder, location) != location) {
        glUniform1i(location, unit);
    }
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(target, texture);
    // Wrapping belongs to the texture, not to the unit, so it is set after the texture is bound.
    SetTextureWrapMode(GL_TEXTURE_WRAP_S, wrapS);
    SetTextureWrapMode(GL_TEXTURE_WRAP_T, wrapT);
}

void ShaderProgramGL2::SetTextureWrapMode(GLenum parameter, TextureWrapMode mode) {
    switch (mode) {
        case TextureWrapMode::Repeat:
            return glTexParameteri(GL_TEXTURE_2D, parameter, GL_REPEAT);
        case TextureWrapMode::Clamp:
        // Wraps just as Clamp does; no filter is set here.
        case TextureWrapMode::ClampNearest:
            return glTexParameteri(GL_TEXTURE_2D, parameter, GL_CLAMP_TO_EDGE);
        case TextureWrapMode::MirroredRepeat:
            return glTexParameteri(GL_TEXTURE_2D, parameter, GL_MIRRORED_REPEAT);
    }
}

void ShaderProgramGL2::Emit(MemoryTracer* tracer) {
    tracer->EmitAllocation(sizeof(ShaderProgramGL2));
    Asset::Emit(tracer);
    for (const auto& [name, location] : m_uniformLocations) {
        tracer->EmitAllocation(sizeof name + sizeof location);
        tracer->EmitAllocation(name);
    }
    tracer->EmitListAllocation(m_samplerLocations);
}

}
