#pragma once

#include "jni/GlobalRef.h"

namespace morvik::jni {

// What every WeakRef does, whatever its type.
class WeakRefBase {
public:
    WeakRefBase() = default;
    WeakRefBase(const WeakRefBase& other) { Set(other.m_weakRef); }
    WeakRefBase& operator=(const WeakRefBase& other);
    ~WeakRefBase();

    void Set(JNIEnv* env, jobject obj);
    void Set(jobject obj);

protected:
    jweak m_weakRef = nullptr;
};

// Remembers a Java object without keeping it alive. T is an Object.
template <class T>
class WeakRef : public WeakRefBase {
public:
    WeakRef() = default;
    WeakRef(const GlobalRef& object) { Set(object.Get()); }

    // Holds nothing once the object has been collected.
    T Get() const { return T(m_weakRef); }
};

}
