#pragma once

#include "material/BuiltInMaterials.h"
#include "material/blocks/ColorBlocks.h"
#include "material/blocks/MatrixBlocks.h"
#include "material/blocks/SelectorBlocks.h"
#include "material/blocks/TextureVariableBlock.h"
#include "material/graph/MaterialBlockExpression.h"

// Each makes one named block for a graph that is written in code, connects it, and stands for its result.

namespace morvik::tilano::graph {

using RealExpression = MaterialBlockExpression_Real;
using Vector2Expression = MaterialBlockExpression_Vector2;
using Vector3Expression = MaterialBlockExpression_Vector3;
using Vector4Expression = MaterialBlockExpression_Vector4;

template <typename T>
MaterialBlockExpression<PortValue<T>> PerVertex(BlockName name) {
    return MaterialBlock_PerVertexVariable<T>::CreateInstance(name.Text())->Variable_Out;
}

template <typename T>
MaterialBlockExpression<PortValue<T>> VertexUniform(BlockName name) {
    return MaterialBlock_VertexGlobalVariable<T>::CreateInstance(name.Text())->Variable_Out;
}

template <typename T>
MaterialBlockExpression<PortValue<T>> FragmentUniform(BlockName name) {
    return MaterialBlock_FragmentGlobalVariable<T>::CreateInstance(name.Text())->Variable_Out;
}

// Carries a value of the vertex stage to the fragment stage.
template <typename T>
MaterialBlockExpression<T> Interpolated(const String& name, const MaterialBlockExpression<T>& value) {
    const auto interpolated = MaterialBlock_InterpolatedGlobalValue<T>::CreateInstance(name);
    interpolated->Variable_In.Connect(value);
    return interpolated->Variable_Out;
}

template <typename T>
MaterialBlockExpression<T> Switch(const MaterialSwitch& stage, const MaterialBlockExpression<T>& on,
                                  const MaterialBlockExpression<T>& off) {
    const auto chooser = MaterialBlock_Chooser<T>::CreateInstance(stage.Text());
    const bool onIsFirst = stage.on == ChooserChoices::Choice0;
    chooser->Choice0_In.Connect(onIsFirst ? on : off);
    chooser->Choice1_In.Connect(onIsFirst ? off : on);
    return chooser->Result_Out;
}

template <typename Matrix, typename Vector>
MaterialBlockExpression<Vector> Transformed(const String& name, const MaterialBlockExpression<Matrix>& matrix,
                                            const MaterialBlockExpression<Vector>& coordinate) {
    const auto transform = MaterialBlock_MatrixTransform<Matrix>::CreateInstance(name);
    transform->Transform_In.Connect(matrix);
    transform->Coord_In.Connect(coordinate);
    return transform->Coord_Out;
}

// Has a node's value for the expression's block saved with the node.
template <typename T>
MaterialBlockExpression<T> Persistent(const MaterialBlockExpression<T>& value) {
    value.GetOutput().GetParent()->SetPersistent(true);
    return value;
}

// Has textures read as colours that are not multiplied by their alpha, wherever the expression's block is used.
template <typename T>
MaterialBlockExpression<T> OfStraightColor(const MaterialBlockExpression<T>& value) {
    value.GetOutput().GetParent()->SetNeedsStraightColor(true);
    return value;
}

Ref<MaterialTextureSlot> TextureSlot(BlockName name);
Vector4Expression Sample(const String& name, MaterialTextureSlot& slot, const Vector2Expression& uv);
Vector4Expression Blend(BlockName name, const Vector4Expression& layer, const Vector4Expression& backdrop);
Vector4Expression FragmentPosition(const String& name);

// The attribute kUV as the fragment stage gets it.
Vector2Expression InterpolatedUV();

// A point with a w of 1; and the same through the uniform kWorldToView.
Vector4Expression Homogeneous(const Vector3Expression& point);
Vector4Expression WorldToView(const Vector3Expression& point);

}
