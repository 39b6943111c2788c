/*
 * Holds a scene value that a stack of controllers can drive frame by frame. The value lies in
 * m_value or, if there is a backing, behind that, and subscribers hear of changes through
 * FireChange. The update list calls Update, which lets the controller on top write through
 * Reference() and closes the write with DoneWithReference. Adding a controller puts the property
 * on its update list, and losing the last one takes it off.
 */
#include "scene/properties/AnimatedProperty.h"

#include "scene/properties/SampleController.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"

#include <algorithm>

namespace morvik::tilano {

template <class T>
BaseAnimatedProperty<T>::BaseAnimatedProperty() = default;

template <class T>
BaseAnimatedProperty<T>::BaseAnimatedProperty(const T& value, Ref<IPropertyBacking<T>> backing)
    : m_backing(std::move(backing)) {
    Set(value);
    if (m_backing) {
        m_backing->SetOnChange({this, &BaseAnimatedProperty::FireChange});
    }
}

// Takes the value as it reads now and shares the controllers; the backing and the subscribers stay
// with the other property.
template <class T>
BaseAnimatedProperty<T>::BaseAnimatedProperty(const BaseAnimatedProperty& other)
    : Property(other), m_value(other.Value()), m_controllers(other.m_controllers) {}

template <class T>
BaseAnimatedProperty<T>::~BaseAnimatedProperty() {
    if (m_backing) {
        m_backing->SetOnChange(nullptr);  // others may hold it longer
    }
}

template <class T>
void BaseAnimatedProperty<T>::Set(const T& value) {
    // The backing reports a change through the callback set in the constructor, so firing here as
    // well would tell subscribers twice.
    if (m_backing) {
        m_backing->Set(value);
        return;
    }
    m_value = value;
    FireChange(m_value);
}

template <class T>
BaseAnimatedProperty<T>& BaseAnimatedProperty<T>::operator=(const T& value) {
    Set(value);
    return *this;
}

// Copies the value alone. Controllers already here stay, and the next Update can overwrite what
// was assigned.
template <class T>
BaseAnimatedProperty<T>& BaseAnimatedProperty<T>::operator=(const BaseAnimatedProperty& other) {
    return *this = other.Value();
}

template <class T>
void BaseAnimatedProperty<T>::SetConstant(const T& value) {
    m_controllers.clear();
    DisableUpdate();
    Set(value);
}

// Closes a write made through Reference(). A backing is told even when nothing changed; without
// one, only a real change fires.
template <class T>
void BaseAnimatedProperty<T>::DoneWithReference(bool changed) {
    if (m_backing) {
        m_backing->DoneWithReference(changed);
    } else if (changed) {
        FireChange(m_value);
    }
}

template <class T>
auto BaseAnimatedProperty<T>::GetOnChange() -> ChangeEvent& {
    if (!m_onChange) {
        m_onChange = std::make_unique<ChangeEvent>();
    }
    return *m_onChange;
}

template <class T>
void BaseAnimatedProperty<T>::FireChange(const T& value) {
    if (m_onChange) {
        (*m_onChange)(value);
    }
}

template <class T>
bool BaseAnimatedProperty<T>::AddController(const Ref<Controller<T>>& controller) {
    if (!controller || !m_controllers.push_back(controller)) {
        return false;
    }
    EnableUpdate();
    return true;
}

// The property stays on the update list as long as another controller remains.
template <class T>
bool BaseAnimatedProperty<T>::RemoveController(const Ref<Controller<T>>& controller) {
    const bool removed = m_controllers.Remove(controller);
    if (!IsAnimated()) {
        DisableUpdate();
    }
    return removed;
}

template <class T>
void BaseAnimatedProperty<T>::RemoveStoredControllers() {
    m_controllers.RemoveIf([](const auto& controller) { return controller->HasStoredForm(); });
    if (!IsAnimated()) {
        DisableUpdate();
    }
}

// Leaves the old list before the pointer changes, since DisableUpdate works on the list that is
// set; the other order would leave an entry behind there.
template <class T>
void BaseAnimatedProperty<T>::SetUpdateList(IPropertyUpdateList* list) {
    DisableUpdate();
    Property::SetUpdateList(list);
    if (IsAnimated()) {
        EnableUpdate();
    }
}

template <class T>
void BaseAnimatedProperty<T>::Update(RealFloat dt, RealFloat frame) {
    if (!IsAnimated()) {
        return;
    }
    const Ref<Controller<T>> top = m_controllers.back();  // a subscriber may change the stack
    DoneWithReference(top->GetValue(dt, frame, Reference()));
    // Removes by identity, as a subscriber may have put another controller on top by now. What
    // lies beneath takes over at the next Update.
    if (top->IsComplete()) {
        RemoveController(top);
    }
}

template <class T>
bool BaseAnimatedProperty<T>::Load(Deserializer& in) {
    if (const auto element = in.Enter("Controller")) {
        const auto samples = MakeRef<SampleController<T>>();
        return samples->Load(in) && AddController(samples);
    }
    const bool found = in.Read("Value", Reference());
    DoneWithReference(found);
    return found;
}

template <class T>
bool BaseAnimatedProperty<T>::Serialize(Serializer& out) {
    // Only the bottom controller can be written. If it has no stored form, the current value is
    // written instead, even when one further up has such a form.
    if (IsAnimated() && m_controllers.front()->HasStoredForm()) {
        return m_controllers.front()->Serialize(out);
    }
    return out.Write("Value", Value());
}

template <class T>
bool BaseAnimatedProperty<T>::Clone(const IPropertySerialize& source) {
    const auto* other = dynamic_cast<const BaseAnimatedProperty*>(&source);
    // Cloning from itself must end here, because SetConstant would clear the very controllers that
    // are to be taken over.
    if (!other || other == this) {
        return other == this;
    }
    SetConstant(other->Value());
    // The controllers are shared, not copied, and go in from the bottom so that the same one ends
    // up on top.
    return std::ranges::all_of(other->m_controllers, [&](const auto& controller) { return AddController(controller); });
}

template <class T>
void BaseAnimatedProperty<T>::Emit(MemoryTracer* tracer) {
    tracer->EmitListAllocation(m_controllers);
    for (const auto& controller : m_controllers) {
        tracer->EmitObject(controller);
    }
}

// The templates are defined in this source file, so using a type that the macro does not list
// fails to link.
#define MORVIK_DEFINE(T) template class BaseAnimatedProperty<T>;
MORVIK_FOR_EACH_ANIMATED_TYPE(MORVIK_DEFINE)

}
