#pragma once

#include "content/Deserializer.h"
#include "content/Serializer.h"
#include "core/containers/List.h"
#include "core/math/RealFloat.h"
#include "core/math/Rectangle.h"
#include "core/math/Size.h"
#include "core/memory/Binary.h"
#include "core/text/StringEncoded.h"
#include "scene/properties/PropertyBase.h"

namespace morvik::tilano {

// A stored value that is never animated and tells nobody when it changes.
// T is anything the Serializer can write: a plain value, a String, a Binary, or a List of these.
template <class T>
class PrimitiveProperty : public PropertyBase {
public:
    PrimitiveProperty() = default;
    explicit PrimitiveProperty(T value) : m_value(std::move(value)) {}

    const T& Value() const { return m_value; }
    T& Reference() { return m_value; }
    void Set(T value) { m_value = std::move(value); }

    PrimitiveProperty& operator=(T value) {
        Set(std::move(value));
        return *this;
    }

    bool Load(Deserializer& in) override { return in.Read("Value", m_value); }
    bool Serialize(Serializer& out) override { return out.Write("Value", m_value); }

    bool Clone(const IPropertySerialize& source) override {
        const auto* other = dynamic_cast<const PrimitiveProperty*>(&source);
        if (other) {
            m_value = other->m_value;
        }
        return other != nullptr;
    }

private:
    T m_value{};
};

template <class T>
using ExtendedProperty = PrimitiveProperty<T>;
template <class T>
using SizeTProperty = PrimitiveProperty<SizeT<T>>;
template <class Element>
using ListProperty = PrimitiveProperty<List<Element>>;

using RealProperty = PrimitiveProperty<RealFloat>;
using RectangleProperty = PrimitiveProperty<RectangleF>;
using StringProperty = PrimitiveProperty<String>;
using BinaryProperty = PrimitiveProperty<Binary>;

}
