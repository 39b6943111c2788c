#pragma once

#include "material/graph/MaterialBlockT.h"

// The blocks that put vectors together and take them apart.

namespace morvik::tilano {

// The name of the port for a value of that many components, as "Real_Out" or "Vector3_In".
std::string VectorPortName(size_t components, std::string_view ending);

// Joins the components of its inputs "Channel0_In", "Channel1_In" and so on.
// Named after the sizes of the result and the inputs, as "MaterialBlock_Constructor431".
template <typename... Parts>
class MaterialBlock_Constructor : public MaterialBlockT<MaterialBlock_Constructor<Parts...>> {
public:
    using Result = VectorOfSize<(kComponentCount<Parts> + ...)>;

    static constexpr BlockClassName Name() {
        return {.family = "Constructor", .digits = kSizeDigits<Result, Parts...>};
    }

    String GetDescription() const override { return Format(u"constructor%s", kSizeDigits<Result, Parts...>); }

    NumberedInputs Channels{this, "Channel", sizeof...(Parts)};
    MaterialOutputOf<Result> Vector_Out{this, VectorPortName(kComponentCount<Result>, "_Out")};
};

// A component of a swizzler's input, by either of its letters.
struct SwizzlerChannelConfig {
    enum Enum : uint32_t { None, R, G, B, A, X, Y, Z, W };
};

// Picks components of its input in any order. The output of n components takes the first n channels,
// and has no value when one of them is None.
class MaterialSwizzler : public MaterialBlock {
public:
    size_t GetSize() const { return GetOutputs().size(); }

    // The outputs run from the widest down.
    MaterialOutput& GetOutputOfSize(size_t components) const { return *GetOutputs()[GetSize() - components]; }

    String GetDescription() const override;
    bool operator==(const MaterialBlock& other) const override;
    bool Save(Serializer& out) const override;
    bool Load(Deserializer& in) override;

    // Only the first GetSize() count.
    std::array<SwizzlerChannelConfig::Enum, 4> Channels{SwizzlerChannelConfig::X, SwizzlerChannelConfig::Y,
                                                        SwizzlerChannelConfig::Z, SwizzlerChannelConfig::W};
};

// An output of N components and one of every smaller size.
template <size_t N>
struct NarrowingOutputs {
    explicit NarrowingOutputs(MaterialBlock* parent) : widest(parent, VectorPortName(N, "_Out")), narrower(parent) {}

    MaterialOutputOf<VectorOfSize<N>> widest;
    NarrowingOutputs<N - 1> narrower;
};
template <>
struct NarrowingOutputs<0> {
    explicit NarrowingOutputs(MaterialBlock*) {}
};

template <typename T>
class MaterialBlock_Swizzler : public MaterialBlockT<MaterialBlock_Swizzler<T>, MaterialSwizzler> {
public:
    static constexpr BlockClassName Name() { return {.family = "Swizzler", .digits = kSizeDigits<T>}; }

    template <size_t N>
    MaterialOutputOf<VectorOfSize<N>>& Output() {
        static_assert(N <= kComponentCount<T>);
        return static_cast<MaterialOutputOf<VectorOfSize<N>>&>(this->GetOutputOfSize(N));
    }

    MaterialInputOf<T> Vector_In{this, VectorPortName(kComponentCount<T>, "_In")};

private:
    NarrowingOutputs<kComponentCount<T>> m_outputs{this};
};

class MaterialBlock_Splitter4 : public MaterialBlockT<MaterialBlock_Splitter4> {
public:
    static constexpr BlockClassName Name() { return {"Splitter4"}; }

    Vector4MaterialInput Vector4_In{this, "Vector4_In"};
    RealMaterialOutput Channel0_Out{this, "Channel0_Out"};
    RealMaterialOutput Channel1_Out{this, "Channel1_Out"};
    RealMaterialOutput Channel2_Out{this, "Channel2_Out"};
    RealMaterialOutput Channel3_Out{this, "Channel3_Out"};
};

}
