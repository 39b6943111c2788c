#pragma once

#include "content/Deserializer.h"
#include "content/Serializer.h"
#include "material/graph/MaterialBlockT.h"

#include <span>

// The blocks that give or pick a value without computing anything.

namespace morvik::tilano {

// A short text for a literal of each type.
String FormatBlockLiteral(int value);
String FormatBlockLiteral(RealFloat value);
String FormatBlockLiteral(const Matrix3&);
String FormatBlockLiteral(const Matrix4&);
String FormatBlockLiteral(std::span<const RealFloat> components);

// A constant of the shader.
template <typename T>
class MaterialBlock_Literal : public MaterialBlockT<MaterialBlock_Literal<T>> {
public:
    static constexpr BlockClassName Name() { return {"Literal", kMaterialTypeWord<T>}; }

    String GetDescription() const override {
        if constexpr (requires { FormatBlockLiteral(Value); }) {
            return Format(u"Literal(%s)", FormatBlockLiteral(Value));
        } else {
            return Format(u"Literal(%s)", FormatBlockLiteral(Components(Value)));
        }
    }
    bool operator==(const MaterialBlock& other) const override {
        return MaterialBlock::operator==(other) && Value == static_cast<const MaterialBlock_Literal&>(other).Value;
    }
    bool Save(Serializer& out) const override { return MaterialBlock::Save(out) && out.Write("Value", Value); }
    bool Load(Deserializer& in) override { return MaterialBlock::Load(in) && in.Read("Value", Value); }

    T Value = MaterialStartValue<T>();

    MaterialOutputOf<T> Value_Out{this, "Value_Out"};
};

// One element of a uniform array.
template <typename T>
class MaterialBlock_Index : public MaterialBlockT<MaterialBlock_Index<T>> {
public:
    static constexpr BlockClassName Name() { return {"Index", kMaterialTypeWord<T>}; }

    MaterialInputArray<T> Variable_In{this, "Variable_In"};
    IntMaterialInput Index_In{this, "Index_In"};
    MaterialOutputOf<T> Variable_Out{this, "Variable_Out"};
};

// Drops the fraction.
class MaterialBlock_FloatToInt : public MaterialBlockT<MaterialBlock_FloatToInt> {
public:
    static constexpr BlockClassName Name() { return {"FloatToInt"}; }

    RealMaterialInput Variable_In{this, "Variable_In"};
    IntMaterialOutput Variable_Out{this, "Variable_Out"};
};

// Where the fragment lies in the window: x and y in pixels, its depth in z.
class MaterialBlock_FragmentPosition : public MaterialBlockT<MaterialBlock_FragmentPosition> {
public:
    static constexpr BlockClassName Name() { return {"FragmentPosition"}; }

    String GetDescription() const override { return u"FragCoord"; }

    Vector4MaterialOutput Value_Out{this, "Value_Out"};
};

}
