/*
 * Connects the variable blocks, by overloads on the block's type, to functions that need only a
 * VarTypeGL2 in place of the template argument. WriteGLSL runs first and fills the block's record;
 * BindToProgram reads the attribute slot or the uniform from that record when a draw is prepared.
 * Varyings and locals have no BindToProgram here, since the shader computes their values itself.
 */
#pragma once

#include "gl2/material/VarTypeGL2.h"
#include "gl2/material/blocks/BlockWriterGL2.h"
#include "material/blocks/VariableBlocks.h"

// The blocks that declare a variable: attributes, uniforms, varyings and locals.

namespace morvik::tilano {

void WriteAttribute(VarTypeGL2 type, BlockWriterGL2& out);
// An elementCount of 1 stands for a plain uniform. Only the array block passes a count of its own.
void WriteUniform(VarTypeGL2 type, ShaderProgramType::Enum stage, uint32_t elementCount, BlockWriterGL2& out);
void WriteVarying(VarTypeGL2 type, const MaterialInput& value, BlockWriterGL2& out);
void WriteLocal(VarTypeGL2 type, const BlockScopeGL2& stage, const MaterialInput& value, BlockWriterGL2& out);
void BindAttribute(VarTypeGL2 type, GLuint slot, const PerVertexSource& source);

template <typename T>
void WriteGLSL(const MaterialBlock_PerVertexVariable<T>&, BlockWriterGL2& out) {
    WriteAttribute(VarTypeGL2::Of<T>(), out);
}

template <typename T>
void WriteGLSL(const MaterialBlock_VertexGlobalVariable<T>&, BlockWriterGL2& out) {
    WriteUniform(VarTypeGL2::Of<T>(), ShaderProgramType::Vertex, 1, out);
}

template <typename T>
void WriteGLSL(const MaterialBlock_FragmentGlobalVariable<T>&, BlockWriterGL2& out) {
    WriteUniform(VarTypeGL2::Of<T>(), ShaderProgramType::Fragment, 1, out);
}

// ProgramType and ElementCount shape the declaration, so they must be set on the block before its
// text is generated.
template <typename T>
void WriteGLSL(const MaterialBlock_ArrayGlobalVariable<T>& block, BlockWriterGL2& out) {
    WriteUniform(VarTypeGL2::Of<T>(), block.ProgramType, block.ElementCount, out);
}

template <typename T>
void WriteGLSL(const MaterialBlock_InterpolatedGlobalValue<T>& block, BlockWriterGL2& out) {
    WriteVarying(VarTypeGL2::Of<T>(), block.Variable_In, out);
}

template <typename T>
void WriteGLSL(const MaterialBlock_VertexLocalVariable<T>& block, BlockWriterGL2& out) {
    WriteLocal(VarTypeGL2::Of<T>(), out.Vertex(), block.Initializer_In, out);
}

template <typename T>
void WriteGLSL(const MaterialBlock_FragmentLocalVariable<T>& block, BlockWriterGL2& out) {
    WriteLocal(VarTypeGL2::Of<T>(), out.Fragment(), block.Initializer_In, out);
}

template <typename T>
void BindToProgram(const MaterialBlock_PerVertexVariable<T>& block, const std::byte* instance,
                   VariableConfigGL2& record, ShaderProgramGL2&) {
    BindAttribute(VarTypeGL2::Of<T>(), record.attributeSlot, *block.GetProperty(instance));
}

// Uploads one element, in keeping with the count of 1 that the vertex and fragment uniforms are
// declared with.
template <typename T>
void BindToProgram(const MaterialUniform<T>& block, const std::byte* instance, VariableConfigGL2& record,
                   ShaderProgramGL2& program) {
    VarTypeGL2::Of<T>().Upload(record.uniform.LocationIn(program), 1, block.GetProperty(instance));
}

template <typename T>
void BindToProgram(const MaterialBlock_ArrayGlobalVariable<T>& block, const std::byte* instance,
                   VariableConfigGL2& record, ShaderProgramGL2& program) {
    // The count to upload follows from the bytes held by the instance, not from the declared
    // ElementCount. With a T of 16 bytes, 32 bytes make two elements.
    const Binary& elements = block.GetProperty(instance)->bytes;
    VarTypeGL2::Of<T>().Upload(record.uniform.LocationIn(program), elements.size() / sizeof(T), elements.data());
}

}
