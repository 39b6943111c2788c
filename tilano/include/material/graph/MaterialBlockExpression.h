#pragma once

#include "material/blocks/ArithmeticBlocks.h"
#include "material/blocks/ValueBlocks.h"
#include "material/blocks/VariableBlocks.h"
#include "material/blocks/VectorBlocks.h"

// Graphs written as formulas: `a * b` makes a block that multiplies, and stands for its result.
//
//     const auto faded = Join(color.rgb(), color.a() * opacity);

namespace morvik::tilano {

struct MaterialBlockExpressionBlockNameGenerator {
    // "Op0", "Op1" and so on, through the whole process.
    static String MakeName();
};

template <typename Block>
Ref<Block> CreateUnnamedBlock() {
    return Block::CreateInstance(MaterialBlockExpressionBlockNameGenerator::MakeName());
}

// One output of one block, which it keeps alive. Colours are expressions of Vector4.
template <typename T>
class MaterialBlockExpression {
public:
    MaterialBlockExpression(MaterialOutputOf<T>& output) : m_output(&output), m_block(output.GetParent()) {}

    operator MaterialOutputOf<T>&() const { return *m_output; }
    MaterialOutputOf<T>& GetOutput() const { return *m_output; }

    // The same value, computed once in a variable of the shader.
    MaterialBlockExpression AsVertexLocalVariable(const String& name) const {
        return AsLocal<MaterialBlock_VertexLocalVariable<T>>(name);
    }
    MaterialBlockExpression AsFragmentLocalVariable(const String& name) const {
        return AsLocal<MaterialBlock_FragmentLocalVariable<T>>(name);
    }

    template <std::same_as<SwizzlerChannelConfig::Enum>... Channel>
    MaterialBlockExpression<VectorOfSize<sizeof...(Channel)>> DoSwizzle(Channel... channels) const {
        const auto swizzler = CreateUnnamedBlock<MaterialBlock_Swizzler<T>>();
        swizzler->Channels = {channels...};
        swizzler->Vector_In.Connect(*this);
        return swizzler->template Output<sizeof...(Channel)>();
    }

    auto r() const { return DoSwizzle(SwizzlerChannelConfig::R); }
    auto g() const { return DoSwizzle(SwizzlerChannelConfig::G); }
    auto b() const { return DoSwizzle(SwizzlerChannelConfig::B); }
    auto a() const { return DoSwizzle(SwizzlerChannelConfig::A); }
    auto x() const { return DoSwizzle(SwizzlerChannelConfig::X); }
    auto y() const { return DoSwizzle(SwizzlerChannelConfig::Y); }
    auto z() const { return DoSwizzle(SwizzlerChannelConfig::Z); }
    auto w() const { return DoSwizzle(SwizzlerChannelConfig::W); }
    auto xy() const { return DoSwizzle(SwizzlerChannelConfig::X, SwizzlerChannelConfig::Y); }
    auto rgb() const { return DoSwizzle(SwizzlerChannelConfig::R, SwizzlerChannelConfig::G, SwizzlerChannelConfig::B); }

    MaterialBlockExpression operator-() const {
        const auto negate = CreateUnnamedBlock<MaterialBlock_Negate<T>>();
        negate->Value_In.Connect(*this);
        return negate->Result_Out;
    }

    MaterialBlockExpression Normalize() const {
        const auto normalize = CreateUnnamedBlock<MaterialBlock_Normalize<T>>();
        normalize->Vector_In.Connect(*this);
        return normalize->Result_Out;
    }

    // This at a share of 0, the other at 1.
    MaterialBlockExpression LinearBlend(const MaterialBlockExpression& other,
                                        const MaterialBlockExpression<RealFloat>& share) const {
        const auto blend = CreateUnnamedBlock<MaterialBlock_LinearBlend<T>>();
        blend->Left_In.Connect(*this);
        blend->Right_In.Connect(other);
        blend->Percentage_In.Connect(share);
        return blend->Result_Out;
    }

    // The other operand is of the same type or a real.
    template <typename Result = T, typename Right>
    MaterialBlockExpression<Result> DoBinaryOp(BinaryOperation::Enum operation,
                                               const MaterialBlockExpression<Right>& right) const {
        const auto block = CreateUnnamedBlock<MaterialBlock_BinaryOp<T, Right, Result>>();
        block->Operation = operation;
        block->Left_In.Connect(*this);
        block->Right_In.Connect(right);
        return block->Result_Out;
    }

    auto operator+(const auto& right) const { return DoBinaryOp(BinaryOperation::Add, right); }
    auto operator-(const auto& right) const { return DoBinaryOp(BinaryOperation::Subtract, right); }
    auto operator*(const auto& right) const { return DoBinaryOp(BinaryOperation::Multiply, right); }
    auto Pow(const auto& exponent) const { return DoBinaryOp(BinaryOperation::Pow, exponent); }
    auto Min(const auto& right) const { return DoBinaryOp(BinaryOperation::Min, right); }
    auto Max(const auto& right) const { return DoBinaryOp(BinaryOperation::Max, right); }
    auto Dot(const auto& right) const { return DoBinaryOp<RealFloat>(BinaryOperation::Dot, right); }

private:
    template <typename Block>
    MaterialBlockExpression AsLocal(const String& name) const {
        const auto local = Block::CreateInstance(name);
        local->Initializer_In.Connect(*this);
        return local->Value_Out;
    }

    MaterialOutputOf<T>* m_output;
    Ref<MaterialBlock> m_block;
};

using MaterialBlockExpression_Int = MaterialBlockExpression<int>;
using MaterialBlockExpression_Real = MaterialBlockExpression<RealFloat>;
using MaterialBlockExpression_Vector2 = MaterialBlockExpression<Vector2>;
using MaterialBlockExpression_Vector3 = MaterialBlockExpression<Vector3>;
using MaterialBlockExpression_Vector4 = MaterialBlockExpression<Vector4>;
using MaterialBlockExpression_Matrix4 = MaterialBlockExpression<Matrix4>;

template <typename T>
MaterialBlockExpression<PortValue<T>> Literal(const T& value) {
    const auto literal = CreateUnnamedBlock<MaterialBlock_Literal<T>>();
    literal->Value = value;
    return literal->Value_Out;
}

// The vector of all the parts' components.
template <typename... Parts>
auto Join(const MaterialBlockExpression<Parts>&... parts) {
    using Constructor = MaterialBlock_Constructor<Parts...>;
    const auto constructor = CreateUnnamedBlock<Constructor>();
    size_t channel = 0;
    (constructor->Channels[channel++].UnsafeConnect(&parts.GetOutput()), ...);
    return MaterialBlockExpression<typename Constructor::Result>(constructor->Vector_Out);
}

}
