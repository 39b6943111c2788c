/*
 * Maps value, vector and matrix blocks to GLSL expressions, with one WriteGLSL overload for each
 * kind of block. MaterialBlockGL2 picks the overload by the block's type and passes it the writer,
 * from which it reads its inputs and to which it yields its text. An expression with several
 * readers is repeated in each of them.
 */
#pragma once

#include "gl2/material/VarTypeGL2.h"
#include "gl2/material/blocks/BlockWriterGL2.h"
#include "material/blocks/ArithmeticBlocks.h"
#include "material/blocks/MatrixBlocks.h"
#include "material/blocks/SelectorBlocks.h"
#include "material/blocks/ValueBlocks.h"
#include "material/blocks/VectorBlocks.h"

// The blocks that declare nothing: each only forms an expression of its inputs, which its readers paste into theirs.

namespace morvik::tilano {

// The operand must hold together by itself: x + y would come back as (-x + y).
String NegatedGLSL(const String& operand);

void WriteGLSL(const MaterialChooser& block, BlockWriterGL2& out);
void WriteGLSL(const MaterialBinaryOperator& block, BlockWriterGL2& out);
void WriteGLSL(const MaterialSwizzler& block, BlockWriterGL2& out);
void WriteGLSL(const MaterialBlock_Splitter4& block, BlockWriterGL2& out);
void WriteGLSL(const MaterialBlock_FloatToInt& block, BlockWriterGL2& out);
void WriteGLSL(const MaterialBlock_FragmentPosition& block, BlockWriterGL2& out);

// GLSL ES has too little integer arithmetic, so this block has no GLES2 class.
void WriteGLSL(const MaterialBlock_BinaryOp<int>&, BlockWriterGL2&) = delete;

// The value becomes part of the shader's text, so there is no uniform to set at a draw.
template <typename T>
void WriteGLSL(const MaterialBlock_Literal<T>& block, BlockWriterGL2& out) {
    out.Yield(VarTypeGL2::ToLiteral(block.Value));
}

// GLSL accepts only an integer as a subscript, so the index input must yield an int expression.
template <typename T>
void WriteGLSL(const MaterialBlock_Index<T>& block, BlockWriterGL2& out) {
    out.Yield(Format(u"%s[%s]", out.Read(block.Variable_In), out.Read(block.Index_In)));
}

// The block has to list the two ends first and the weight last, as mix expects: mix(2.0, 6.0,
// 0.25) is 3.0.
template <typename T>
void WriteGLSL(const MaterialBlock_LinearBlend<T>&, BlockWriterGL2& out) {
    out.Yield(out.CallWithInputs(u"mix"));
}

// Naming the inputs keeps GLSL's order of value, minimum and maximum, whatever order the block
// lists them in.
template <typename T>
void WriteGLSL(const MaterialBlock_Clamp<T>& block, BlockWriterGL2& out) {
    out.Yield(Format(u"clamp(%s, %s, %s)", out.Read(block.Value_In), out.Read(block.Min_In), out.Read(block.Max_In)));
}

// GLSL leaves the result undefined for a vector of zero length.
template <typename T>
void WriteGLSL(const MaterialBlock_Normalize<T>&, BlockWriterGL2& out) {
    out.Yield(out.CallWithInputs(u"normalize"));
}

// The expression is a float whatever T is.
template <typename T>
void WriteGLSL(const MaterialBlock_Length<T>&, BlockWriterGL2& out) {
    out.Yield(out.CallWithInputs(u"length"));
}

template <typename T>
void WriteGLSL(const MaterialBlock_Negate<T>& block, BlockWriterGL2& out) {
    out.Yield(NegatedGLSL(out.Read(block.Value_In)));
}

// GLSL fills the result from its arguments in turn, so the order of the inputs decides which
// components each one sets.
template <typename... Parts>
void WriteGLSL(const MaterialBlock_Constructor<Parts...>&, BlockWriterGL2& out) {
    using Result = typename MaterialBlock_Constructor<Parts...>::Result;
    out.Yield(out.CallWithInputs(VarTypeGL2::Of<Result>().ShaderTypeName()));
}

// GLSL fills a matrix by columns, so vectors passed here become its columns.
template <typename Matrix>
void WriteGLSL(const MaterialBlock_MatrixConstructor<Matrix>&, BlockWriterGL2& out) {
    out.Yield(out.CallWithInputs(VarTypeGL2::Of<Matrix>().ShaderTypeName()));
}

// A subscript on a GLSL matrix picks a column, so the block's row is a column in the shader.
template <typename Matrix>
void WriteGLSL(const MaterialBlock_MatrixRow<Matrix>& block, BlockWriterGL2& out) {
    out.Yield(Format(u"%s[%s]", out.Read(block.Variable_In), out.Read(block.Row_In)));
}

template <typename Matrix>
void WriteGLSL(const MaterialBlock_MatrixMul<Matrix>& block, BlockWriterGL2& out) {
    out.Yield(Format(u"%s * %s", out.Read(block.TransformLeft_In), out.Read(block.TransformRight_In)));
}

// The coordinate stands on the right and is thus a column vector. Swapping the factors would apply
// the transposed matrix.
template <typename Matrix>
void WriteGLSL(const MaterialBlock_MatrixTransform<Matrix>& block, BlockWriterGL2& out) {
    out.Yield(Format(block.Normalize ? u"normalize(%s * %s)" : u"(%s * %s)", out.Read(block.Transform_In),
                     out.Read(block.Coord_In)));
}

}
