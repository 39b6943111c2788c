/*
 * Declares the blocks that build, index and multiply matrices and apply them to vectors. Each is a
 * template over the matrix type, and the matching vector type, derived from it, sets the sockets
 * and the digits in the names. Only the transform has a setting of its own, which therefore takes
 * part in comparing, saving and loading.
 */
#pragma once

#include "content/Deserializer.h"
#include "content/Serializer.h"
#include "material/graph/MaterialBlockT.h"

// The blocks that work on a Matrix3 or a Matrix4. Columns and products are those of GLSL.

namespace morvik::tilano {

// Anything but Matrix3 gives Vector4, so the blocks here are meant for these two matrices alone.
template <typename Matrix>
using MatrixColumn = std::conditional_t<std::is_same_v<Matrix, Matrix3>, Vector3, Vector4>;

// Joins its inputs "Column0_In", "Column1_In" and so on.
template <typename Matrix>
class MaterialBlock_MatrixConstructor : public MaterialBlockT<MaterialBlock_MatrixConstructor<Matrix>> {
    // The matrices are square, so this is both the length of a column and the number of columns.
    static constexpr size_t kSize = kComponentCount<MatrixColumn<Matrix>>;

public:
    static constexpr BlockClassName Name() { return {kSize == 3 ? "MatrixConstructor3333" : "MatrixConstructor44444"}; }

    String GetDescription() const override { return kSize == 3 ? u"constructor3333" : u"constructor4444"; }

    // Matrix3 gets Column0_In to Column2_In, Matrix4 also Column3_In.
    NumberedInputs Columns{this, "Column", kSize};
    MaterialOutputOf<Matrix> Matrix_Out{this, "Matrix_Out"};
};

// What indexing the matrix gives.
template <typename Matrix>
class MaterialBlock_MatrixRow : public MaterialBlockT<MaterialBlock_MatrixRow<Matrix>> {
public:
    static constexpr BlockClassName Name() { return {"MatrixRow", kMaterialTypeWord<Matrix>}; }

    MaterialInputOf<Matrix> Variable_In{this, "Variable_In"};
    // Indexing a GLSL matrix gives a column, so 1 picks the second column. The index counts from 0
    // and must stay below the matrix size.
    IntMaterialInput Row_In{this, "Row_In"};
    MaterialOutputOf<MatrixColumn<Matrix>> Variable_Out{this, "Variable_Out"};
};

template <typename Matrix>
class MaterialBlock_MatrixMul : public MaterialBlockT<MaterialBlock_MatrixMul<Matrix>> {
public:
    static constexpr BlockClassName Name() {
        return {.family = "MatrixMul", .digits = kSizeDigits<MatrixColumn<Matrix>>};
    }

    // The order matters: for a column vector, the right matrix acts first and the left one second.
    MaterialInputOf<Matrix> TransformLeft_In{this, "TransformLeft_In"};
    MaterialInputOf<Matrix> TransformRight_In{this, "TransformRight_In"};
    MaterialOutputOf<Matrix> Transform_Out{this, "Transform_Out"};
};

// The matrix times a coordinate.
template <typename Matrix>
class MaterialBlock_MatrixTransform : public MaterialBlockT<MaterialBlock_MatrixTransform<Matrix>> {
public:
    static constexpr BlockClassName Name() {
        return {.family = "MatrixTransform", .digits = kSizeDigits<MatrixColumn<Matrix>>};
    }

    bool operator==(const MaterialBlock& other) const override {
        // The base comparison must come first. The cast relies on it to have turned away a block
        // of another class.
        return MaterialBlock::operator==(other) &&
               Normalize == static_cast<const MaterialBlock_MatrixTransform&>(other).Normalize;
    }
    // The base's data goes first and Load reads in the same order; either stops at the first
    // failure.
    bool Save(Serializer& out) const override { return MaterialBlock::Save(out) && out.Write("Normalize", Normalize); }
    bool Load(Deserializer& in) override { return MaterialBlock::Load(in) && in.Read("Normalize", Normalize); }

    bool Normalize = false;

    MaterialInputOf<Matrix> Transform_In{this, "Transform_In"};
    // With a Matrix4 the fourth component counts: 1 lets a translation move the coordinate, 0
    // leaves it out, as a direction needs.
    MaterialInputOf<MatrixColumn<Matrix>> Coord_In{this, "Coord_In"};
    MaterialOutputOf<MatrixColumn<Matrix>> Coord_Out{this, "Coord_Out"};
};

}
