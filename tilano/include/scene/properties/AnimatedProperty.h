#pragma once

#include "core/callables/MulticastEvent.h"
#include "core/containers/List.h"
#include "core/memory/Ref.h"
#include "scene/properties/AnimatedTypes.h"
#include "scene/properties/Controller.h"
#include "scene/properties/IPropertyBacking.h"
#include "scene/properties/Property.h"

#include <memory>

namespace morvik::tilano {

// A value that announces its changes and can be driven by a stack of controllers, of which the top one counts.
// T is one of the types in AnimatedTypes.h. Keyframes.h has the short way to animate one.
template <class T>
class BaseAnimatedProperty : public Property {
public:
    using ChangeEvent = event<void(const T&), event_NoLocks>;

    BaseAnimatedProperty();
    // With a backing, the value is kept there.
    explicit BaseAnimatedProperty(const T& value, Ref<IPropertyBacking<T>> backing = nullptr);
    // Has the value and shares the controllers, but neither the backing nor the subscribers.
    BaseAnimatedProperty(const BaseAnimatedProperty& other);
    ~BaseAnimatedProperty() override;

    const T& Value() const { return m_backing ? m_backing->Value() : m_value; }

    // These announce a change even when the value is the same. A controller overwrites it at the next update.
    void Set(const T& value);
    BaseAnimatedProperty& operator=(const T& value);
    BaseAnimatedProperty& operator=(const BaseAnimatedProperty& other);

    // Sets a value that stays: all controllers are removed.
    void SetConstant(const T& value);

    // Writing in place: every Reference is followed by a DoneWithReference.
    T& Reference() { return m_backing ? m_backing->Reference() : m_value; }
    void DoneWithReference(bool changed);

    ChangeEvent& GetOnChange();

    // False for null.
    bool AddController(const Ref<Controller<T>>& controller);
    // From anywhere in the stack; false when it is not there.
    bool RemoveController(const Ref<Controller<T>>& controller);
    void RemoveStoredControllers() override;
    bool IsAnimated() const { return !m_controllers.empty(); }

    void SetUpdateList(IPropertyUpdateList* list) override;
    void Update(RealFloat dt, RealFloat frame) override;

    bool Load(Deserializer& in) override;
    // Writes the bottom controller, as those above it are passing effects, or else the value.
    bool Serialize(Serializer& out) override;
    bool Clone(const IPropertySerialize& source) override;
    void Emit(MemoryTracer* tracer) override;

private:
    void FireChange(const T& value);

    T m_value{};
    std::unique_ptr<ChangeEvent> m_onChange;  // most properties never get a subscriber
    Ref<IPropertyBacking<T>> m_backing;
    List<Ref<Controller<T>>> m_controllers;  // the last is the top
};

#define MORVIK_DECLARE(T) extern template class BaseAnimatedProperty<T>;
MORVIK_FOR_EACH_ANIMATED_TYPE(MORVIK_DECLARE)
#undef MORVIK_DECLARE

template <class T>
using ExtendedAnimatedProperty = BaseAnimatedProperty<T>;
template <class T>
using SizeTAnimatedProperty = BaseAnimatedProperty<SizeT<T>>;

using RealAnimatedProperty = BaseAnimatedProperty<RealFloat>;
using QuaternionAnimatedProperty = BaseAnimatedProperty<Quaternion>;
using RectangleAnimatedProperty = BaseAnimatedProperty<RectangleF>;
using StringAnimatedProperty = BaseAnimatedProperty<String>;
using BinaryAnimatedProperty = BaseAnimatedProperty<Binary>;

class Vector3AnimatedProperty : public BaseAnimatedProperty<Vector3> {
public:
    using BaseAnimatedProperty::BaseAnimatedProperty;
    using BaseAnimatedProperty::operator=;

    RealFloat GetX() const { return Value().x; }
    RealFloat GetY() const { return Value().y; }
    RealFloat GetZ() const { return Value().z; }

    void SetX(RealFloat x) { SetComponent(&Vector3::x, x); }
    void SetY(RealFloat y) { SetComponent(&Vector3::y, y); }
    void SetZ(RealFloat z) { SetComponent(&Vector3::z, z); }

private:
    void SetComponent(RealFloat Vector3::* component, RealFloat value) {
        Reference().*component = value;
        DoneWithReference(true);
    }
};

}
