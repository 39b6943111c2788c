#pragma once

#include "content/Asset.h"
#include "core/containers/HashedMap.h"
#include "gl2/graphics/GLName.h"
#include "graphics/TextureFormat.h"
#include "scene/properties/AnimatedProperty.h"

namespace morvik::tilano {

struct ShaderType {
    enum Enum { Fragment = 0, Vertex = 1 };
};

// One linked GLSL program of a material. It stores its binary beside its sources, so that the next start need not
// compile it. Render thread; it may be released on any.
class ShaderProgramGL2 final : public Asset<> {
public:
    static constexpr uint32_t kNoAttribute = UINT32_MAX;

    ShaderProgramGL2();

    BinaryAnimatedProperty CompiledShader;  // empty where GL gives no binaries
    ListProperty<String> VertexAttributes;  // by location; an empty name leaves one unused
    ExtendedProperty<uint32_t> ShaderFormat{0};
    StringProperty VertexSource;
    StringProperty FragmentSource;

    static uint32_t GenerateID(const String& vertexSource, const String& fragmentSource);

    void SetSource(ShaderType::Enum type, const String& source);
    void SetBinary(const Binary& binary) { CompiledShader = binary; }
    void SetVertexAttributeIndex(const String& name, uint32_t location);
    uint32_t GetAttributeLocation(const String& name) const;

    // Restores the binary, or else compiles the sources and keeps the binary that they give.
    bool Compile();
    bool Init() { return Compile(); }
    // False again once the context has ended in which it was compiled.
    bool IsCompiled() const { return static_cast<bool>(m_program); }
    // Whether GL took the binary as it was stored.
    bool IsRestored() const { return m_restored; }
    void Cleanup();

    // For the device: everybody else calls its SetActiveShader.
    void Bind();
    void Unbind();

    // -1 for a name that the program does not use.
    GLint GetUniformLocation(const String& name);
    // While it is bound. Each sampler keeps the texture unit that it got first.
    void SetSampler(GLint location, GLuint texture, GLenum target, TextureWrapMode wrapS, TextureWrapMode wrapT);
    // Of the active unit's 2D texture.
    static void SetTextureWrapMode(GLenum parameter, TextureWrapMode mode);

    void Emit(MemoryTracer* tracer) override;

private:
    static constexpr GLint kFreeUnit = -1;

    bool RestoreBinary(GLuint program) const;
    bool LinkSources(GLuint program) const;
    void KeepBinary(GLuint program);
    void ForEachAttribute(void (*apply)(GLuint location)) const;

    GLName m_program;
    HashedMap<String, GLint> m_uniformLocations{0.75f};
    List<GLint> m_samplerLocations;  // by texture unit
    bool m_bound = false;
    bool m_restored = false;
};

}
