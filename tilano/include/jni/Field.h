#pragma once

#include "jni/Convert.h"
#include "jni/Invoke.h"
#include "jni/LocalReferenceScope.h"
#include "jni/VM.h"

namespace morvik::jni {

// An instance field of an object that it keeps alive. One that was not found reads as T() and ignores writes.
template <class T>
class Field {
public:
    Field() = default;
    Field(const GlobalRef& object, jfieldID id) : m_object(object), m_id(id) {}

    T Get() const {
        JNIEnv* env = m_id ? VM::GetEnv() : nullptr;
        const LocalReferenceScope scope(env);
        return env ? FromJni<T>(Access::GetField(env, m_object.Get(), m_id)) : T();
    }

    void Set(const T& value) const {
        if (JNIEnv* env = m_id ? VM::GetEnv() : nullptr) {
            const LocalReferenceScope scope(env);
            Access::SetField(env, m_object.Get(), m_id, Convert<T>::NativeToJni(value));
        }
    }

private:
    using Access = FieldAccess<EntryType<JniTypeOf<T>>>;

    GlobalRef m_object;
    jfieldID m_id = nullptr;
};

template <class T>
Field<T> ObjectBase::GetField(const char* name) const {
    return {*this, FindField(name, Convert<T>::signature.text)};
}

}
