#pragma once

#include "jni/Field.h"
#include "jni/HandleTable.h"
#include "jni/Method.h"

namespace morvik::jni {

// One hold on an object's entry in the HandleTable; crosses as the int. A pointer that is passed to Java becomes one
// for the length of the call, and Java takes a hold of its own if it keeps the number.
class Handle {
public:
    Handle() = default;
    Handle(const Referenced* object) : m_value(HandleTable::Instance().Enter(object)) {}
    Handle(Handle&& other) noexcept : m_value(std::exchange(other.m_value, 0)) {}
    ~Handle() { HandleTable::Instance().RemoveReference(m_value); }

    Handle& operator=(Handle other) noexcept {
        std::swap(m_value, other.m_value);
        return *this;
    }

    int32_t Value() const { return m_value; }

private:
    int32_t m_value = 0;
};

template <>
struct TypeMarshal<Handle> {
    using JavaForm = int32_t;
    static int32_t Marshal(const Handle& handle) { return handle.Value(); }
};

template <std::derived_from<Referenced> T>
struct PassAs<T*> {
    using Type = Handle;
};

// The rule of a Ref<T> whose Java peer, of class C, is made from a handle and keeps it in the int field "handle":
//     template <>
//     struct TypeMarshal<Ref<FxImage>> : HandleMarshal<FxImage, fxImageClass> {};
template <class T, auto C>
struct HandleMarshal {
    using JavaForm = Object<C>;

    static JavaForm Marshal(const Ref<T>& object) { return object ? C.NewInstance(object.get()) : JavaForm(); }

    static Ref<T> Unmarshal(const JavaForm& peer) {
        return HandleTable::Instance().Find<T>(peer.template GetField<int32_t>("handle").Get());
    }
};

}
