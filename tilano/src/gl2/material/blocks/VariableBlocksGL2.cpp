/*
 * Turns a variable of a material graph into its GLSL declaration and yields the text by which
 * later blocks refer to it. Generation also leaves an attribute slot or a uniform handle in the
 * block's record. BindAttribute takes such a slot at draw time and points GL at the vertex data.
 */
#include "gl2/material/blocks/VariableBlocksGL2.h"

namespace morvik::tilano {

void WriteAttribute(VarTypeGL2 type, BlockWriterGL2& out) {
    const BlockScopeGL2 vertex = out.Vertex();
    const String name = vertex->DeclareGlobalVariable(VariableQualifier::Attribute, type.ShaderTypeName(), u"in");
    static_cast<VariableConfigGL2&>(out.GetRecord()).attributeSlot = vertex->ReserveAttributeSlot(name);
    out.Yield(name);
}

void WriteUniform(VarTypeGL2 type, ShaderProgramType::Enum stage, uint32_t elementCount, BlockWriterGL2& out) {
    // For another stage nothing is declared or yielded, and the record keeps the uniform it had.
    if (stage != ShaderProgramType::Vertex && stage != ShaderProgramType::Fragment) {
        return;
    }
    const BlockScopeGL2 scope = stage == ShaderProgramType::Vertex ? out.Vertex() : out.Fragment();
    const String name =
        scope->DeclareGlobalVariable(VariableQualifier::Uniform, type.ShaderTypeName(), u"var", elementCount);
    static_cast<VariableConfigGL2&>(out.GetRecord()).uniform = UniformGL2(name);
    out.Yield(name);
}

void WriteVarying(VarTypeGL2 type, const MaterialInput& value, BlockWriterGL2& out) {
    const BlockScopeGL2 vertex = out.Vertex();
    const String name = vertex->DeclareGlobalVariable(VariableQualifier::Varying, type.ShaderTypeName(), u"var");
    vertex->PushStatement(Format(u"%s = %s;", name, out.Read(value)));
    // GLSL links a varying by name and type, so the fragment stage must declare it with the same
    // type and hint as the vertex stage did above.
    out.Yield(out.Fragment()->DeclareGlobalVariable(VariableQualifier::Varying, type.ShaderTypeName(), u"var"));
}

void WriteLocal(VarTypeGL2 type, const BlockScopeGL2& stage, const MaterialInput& value, BlockWriterGL2& out) {
    out.Yield(stage.Local(type.ShaderTypeName(), u"local", u"%s", out.Read(value)));
}

// Without a stream GL would read through a null pointer, or through that of the previous draw.
void BindAttribute(VarTypeGL2 type, GLuint slot, const PerVertexSource& source) {
    if (source.offset == PerVertexSource::kNoStream) {
        glDisableVertexAttribArray(slot);
        return;
    }
    const auto* first = reinterpret_cast<const void*>(reinterpret_cast<uintptr_t>(source.base) + source.offset);
    // GL_FALSE leaves integer components unscaled: a byte of 255 arrives as 255.0, not as 1.0.
    glVertexAttribPointer(slot, type.PerVertexSize, type.PerVertexType, GL_FALSE, source.stride, first);
    glEnableVertexAttribArray(slot);
}

}
