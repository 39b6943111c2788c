#pragma once

#include "core/memory/Referenced.h"
#include "core/memory/Relocatable.h"

#include <functional>
#include <utility>

namespace morvik {

// One counted reference to an object with AddRef and Release, or null. It converts from and to a plain pointer, and
// is tested and compared as one. Two threads must not assign to the same Ref at once.
template <class T>
class Ref {
public:
    using element_type = T;

    constexpr Ref() = default;

    // With addRef false the Ref adopts a reference that the caller already holds.
    Ref(T* object, bool addRef = true) : m_object(object) {
        if (m_object && addRef) {
            m_object->AddRef();
        }
    }

    Ref(const Ref& other) : Ref(other.m_object) {}
    Ref(Ref&& other) noexcept : m_object(other.Detach()) {}

    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : Ref(other.get()) {}

    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(Ref<U>&& other) noexcept : m_object(other.Detach()) {}

    constexpr ~Ref() {
        if (m_object) {
            m_object->Release();
        }
    }

    // The old object is released last, so it may be the only owner of the new one.
    Ref& operator=(Ref other) noexcept {
        swap(other);
        return *this;
    }

    T* get() const { return m_object; }
    operator T*() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }

    void reset() { Ref().swap(*this); }
    void swap(Ref& other) noexcept { std::swap(m_object, other.m_object); }

    // Hands the reference to the caller, who must release it, and leaves this Ref null.
    [[nodiscard]] T* Detach() noexcept { return std::exchange(m_object, nullptr); }

private:
    T* m_object = nullptr;
};

template <class T>
inline constexpr bool isRelocatable<Ref<T>> = true;

template <class T, class... Args>
Ref<T> MakeRef(Args&&... args) {
    return Ref<T>(new T(std::forward<Args>(args)...));
}

template <class T, class U>
Ref<T> static_pointer_cast(const Ref<U>& source) {
    return static_cast<T*>(source.get());
}

// Null when the source is null or no T.
template <class T, class U>
Ref<T> dynamic_pointer_cast(const Ref<U>& source) {
    return dynamic_cast<T*>(source.get());
}

}

template <class T>
struct std::hash<morvik::Ref<T>> : std::hash<T*> {};
