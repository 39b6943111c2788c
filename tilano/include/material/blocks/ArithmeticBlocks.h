/*
 * Declares the graph's arithmetic blocks; they hold no numbers and compute nothing here, but
 * describe typed inputs and outputs. One operator class keeps the choice of operation for all type
 * combinations, and a template adds the sockets to it. The other templates each stand for one
 * fixed function. Each class builds its own name from its types, so two instantiations must not
 * end up with the same name.
 */
#pragma once

#include "material/graph/MaterialBlockT.h"

// The blocks that compute a function of their inputs, with the meaning it has in GLSL.

namespace morvik::tilano {

struct BinaryOperation {
    // The numbers follow from the position, from Add = 0 to Step = 11. An entry put in before
    // Divide would move it from 3 to 4, and all after it too.
    enum Enum : uint32_t { Add, Subtract, Multiply, Divide, Dot, Cross, Pow, Min, Max, ChooseLeft, ChooseRight, Step };

    // The operator or the name of the function; empty for an unknown operation.
    static String GetWord(Enum operation);
};

// Nothing checks that the operation suits the types of the operands.
class MaterialBinaryOperator : public MaterialBlock {
public:
    String GetDescription() const override { return BinaryOperation::GetWord(Operation); }
    bool operator==(const MaterialBlock& other) const override;
    bool Save(Serializer& out) const override;
    bool Load(Deserializer& in) override;

    // Part of the block and not of a node's values, so all nodes that draw with the material share
    // it.
    BinaryOperation::Enum Operation = BinaryOperation::Add;
};

// Named after the sizes of its three types, as "MaterialBlock_BinaryOp212"; by one digit where they are the same.
template <typename Left, typename Right = Left, typename Result = Left>
class MaterialBlock_BinaryOp
    : public MaterialBlockT<MaterialBlock_BinaryOp<Left, Right, Result>, MaterialBinaryOperator> {
public:
    static constexpr BlockClassName Name() {
        // An int has one component, as a real has, so digits alone would not tell the two apart.
        if (std::is_same_v<Left, int>) {
            return {"BinaryOp1Int"};
        }
        // With Vector2, two vectors and a vector result give "2", a real on the right gives "212",
        // and a real result gives "221".
        const bool oneType = std::is_same_v<Left, Right> && std::is_same_v<Left, Result>;
        return {.family = "BinaryOp", .digits = oneType ? kSizeDigits<Left> : kSizeDigits<Left, Right, Result>};
    }

    MaterialInputOf<Left> Left_In{this, "Left_In"};
    MaterialInputOf<Right> Right_In{this, "Right_In"};
    MaterialOutputOf<Result> Result_Out{this, "Result_Out"};
};

// From Left at a percentage of 0 to Right at 1.
template <typename T>
class MaterialBlock_LinearBlend : public MaterialBlockT<MaterialBlock_LinearBlend<T>> {
public:
    static constexpr BlockClassName Name() { return {"LinearBlend", kMaterialTypeWord<T>}; }

    String GetDescription() const override { return u"LinearBlend"; }

    MaterialInputOf<T> Left_In{this, "Left_In"};
    MaterialInputOf<T> Right_In{this, "Right_In"};
    // A real for every T, so all components move by the same share: 0.25 between 2 and 6 gives 3.
    RealMaterialInput Percentage_In{this, "Percentage_In"};
    MaterialOutputOf<T> Result_Out{this, "Result_Out"};
};

template <typename T>
class MaterialBlock_Clamp : public MaterialBlockT<MaterialBlock_Clamp<T>> {
public:
    static constexpr BlockClassName Name() { return {"Clamp", kMaterialTypeWord<T>}; }

    String GetDescription() const override { return u"Clamp"; }

    // The bounds are declared before the value, while GLSL's clamp takes the value first. Min must
    // not exceed Max, or GLSL leaves the result undefined.
    MaterialInputOf<T> Min_In{this, "Min_In"};
    MaterialInputOf<T> Max_In{this, "Max_In"};
    MaterialInputOf<T> Value_In{this, "Value_In"};
    MaterialOutputOf<T> Result_Out{this, "Result_Out"};
};

template <typename T>
class MaterialBlock_Normalize : public MaterialBlockT<MaterialBlock_Normalize<T>> {
public:
    static constexpr BlockClassName Name() { return {"Normalize", kMaterialTypeWord<T>}; }

    String GetDescription() const override { return u"Normalize"; }

    // (3, 4) becomes (0.6, 0.8). A vector of length 0 has no defined result in GLSL.
    MaterialInputOf<T> Vector_In{this, "Vector_In"};
    MaterialOutputOf<T> Result_Out{this, "Result_Out"};
};

template <typename T>
class MaterialBlock_Length : public MaterialBlockT<MaterialBlock_Length<T>> {
public:
    static constexpr BlockClassName Name() { return {"Length", kMaterialTypeWord<T>}; }

    String GetDescription() const override { return u"Length"; }

    MaterialInputOf<T> Vector_In{this, "Vector_In"};
    // One real whatever the size of the vector: (3, 4) gives 5.
    RealMaterialOutput Result_Out{this, "Result_Out"};
};

template <typename T>
class MaterialBlock_Negate : public MaterialBlockT<MaterialBlock_Negate<T>> {
public:
    static constexpr BlockClassName Name() { return {"Negate", kMaterialTypeWord<T>}; }

    String GetDescription() const override { return u"negate"; }

    MaterialInputOf<T> Value_In{this, "Value_In"};
    MaterialOutputOf<T> Result_Out{this, "Result_Out"};
};

}
