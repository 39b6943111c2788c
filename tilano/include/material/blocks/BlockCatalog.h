/*
 * Walks a compile-time list of block classes and hands each to a visitor as a template argument,
 * without making a block. The static entry point wraps the visitor in a short-lived catalogue,
 * whose rows expand through a few helpers into single visits. Whatever the visitor gathers stays
 * with the caller.
 */
#pragma once

#include "material/blocks/ArithmeticBlocks.h"
#include "material/blocks/ColorBlocks.h"
#include "material/blocks/MatrixBlocks.h"
#include "material/blocks/SelectorBlocks.h"
#include "material/blocks/TextureVariableBlock.h"
#include "material/blocks/ValueBlocks.h"
#include "material/blocks/VariableBlocks.h"
#include "material/blocks/VectorBlocks.h"

namespace morvik::tilano {

// Every class of block. `Visitor::Visit<Block>()` is called for each; this is how the neutral classes and those of a
// back end are registered, so a new block needs one row here.
template <typename Visitor>
class BlockCatalog {
public:
    static void Visit(Visitor& visitor) { BlockCatalog(visitor).VisitAll(); }

private:
    explicit BlockCatalog(Visitor& visitor) : m_visitor(visitor) {}

    void VisitAll() {
        // Nine families of eight types each, so these rows alone make 72 visits.
        OfEveryType<MaterialBlock_PerVertexVariable>();
        OfEveryType<MaterialBlock_InterpolatedGlobalValue>();
        OfEveryType<MaterialBlock_VertexGlobalVariable>();
        OfEveryType<MaterialBlock_FragmentGlobalVariable>();
        OfEveryType<MaterialBlock_ArrayGlobalVariable>();
        OfEveryType<MaterialBlock_VertexLocalVariable>();
        OfEveryType<MaterialBlock_FragmentLocalVariable>();
        OfEveryType<MaterialBlock_Literal>();
        OfEveryType<MaterialBlock_Index>();

        // Each row names just the types that its family is wanted for. One left out is not
        // visited: there is no Length of Vector4 below, for example.
        Of<MaterialBlock_Chooser, RealFloat, Vector2, Vector3, Vector4, Matrix3, Matrix4>();
        Of<MaterialBlock_BoneTransform, RealFloat, Vector2, Vector3, Vector4>();
        Of<MaterialBlock_LinearBlend, RealFloat, Vector2, Vector3, Vector4>();
        Of<MaterialBlock_Clamp, RealFloat, Vector2, Vector3, Vector4>();
        Of<MaterialBlock_Negate, RealFloat, Vector2, Vector3, Vector4>();
        Of<MaterialBlock_Normalize, Vector2, Vector3, Vector4>();
        Of<MaterialBlock_Length, Vector2, Vector3>();
        Of<MaterialBlock_Swizzler, Vector2, Vector3, Vector4>();

        Of<MaterialBlock_MatrixConstructor, Matrix3, Matrix4>();
        Of<MaterialBlock_MatrixRow, Matrix3, Matrix4>();
        Of<MaterialBlock_MatrixMul, Matrix3, Matrix4>();
        Of<MaterialBlock_MatrixTransform, Matrix3, Matrix4>();

        // The scalars get only the form with one type; each vector size below gets three forms.
        Classes<MaterialBlock_BinaryOp<int>, MaterialBlock_BinaryOp<RealFloat>>();
        BinaryOpsOf<Vector2>();
        BinaryOpsOf<Vector3>();
        BinaryOpsOf<Vector4>();

        // Constructors are listed one by one because the number of their parts varies. The parts
        // have 2 to 4 components in all, as Vector2 and RealFloat have 3.
        Classes<MaterialBlock_Constructor<RealFloat, RealFloat>>();
        Classes<MaterialBlock_Constructor<RealFloat, RealFloat, RealFloat>>();
        Classes<MaterialBlock_Constructor<RealFloat, RealFloat, RealFloat, RealFloat>>();
        Classes<MaterialBlock_Constructor<Vector2, RealFloat>, MaterialBlock_Constructor<Vector2, Vector2>>();
        Classes<MaterialBlock_Constructor<Vector3, RealFloat>, MaterialBlock_Constructor<RealFloat, Vector3>>();

        Classes<MaterialBlock_Splitter4, MaterialBlock_FloatToInt, MaterialBlock_FragmentPosition>();
        // The texture slot is the Texture specialisation of the fragment variable. It needs its
        // own entry, since the type list of OfEveryType has no Texture.
        Classes<MaterialTextureSlot, MaterialBlock_Texture, MaterialBlock_ShadowMap>();
        Classes<MaterialBlock_Blender, MaterialBlock_HSL>();
    }

    // The fold calls the visitor from left to right, once per class. The word "template" is needed
    // because the visitor's type depends on a parameter.
    template <typename... Blocks>
    void Classes() {
        (m_visitor.template Visit<Blocks>(), ...);
    }

    template <template <typename> class Family, typename... Types>
    void Of() {
        Classes<Family<Types>...>();
    }

    template <template <typename> class Family>
    void OfEveryType() {
        // A type added here reaches every family that is listed through this helper, so each of
        // them must compile with it.
        Of<Family, int, RealFloat, Vector2, Vector3, Vector4, Color, Matrix3, Matrix4>();
    }

    // Of two vectors, of a vector and a real, and of two vectors with a real result.
    template <typename Vector>
    void BinaryOpsOf() {
        // Result defaults to Left, so a vector with a real gives a vector, as in scaling. The last
        // form names RealFloat as its result, which a dot product needs.
        Classes<MaterialBlock_BinaryOp<Vector>, MaterialBlock_BinaryOp<Vector, RealFloat>,
                MaterialBlock_BinaryOp<Vector, Vector, RealFloat>>();
    }

    // Only a reference, so the visitor must outlive the walk.
    Visitor& m_visitor;
};

}
