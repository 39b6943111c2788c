#include "jni/WeakRef.h"

#include "jni/CheckedCalls.h"
#include "jni/VM.h"

namespace morvik::jni {

WeakRefBase& WeakRefBase::operator=(const WeakRefBase& other) {
    Set(other.m_weakRef);
    return *this;
}

WeakRefBase::~WeakRefBase() {
    Set(nullptr);
}

void WeakRefBase::Set(JNIEnv* env, jobject obj) {
    jweak taken = obj ? CHECKED_IN_WRAPPER(env->NewWeakGlobalRef(obj)) : nullptr;
    if (m_weakRef) {
        env->DeleteWeakGlobalRef(m_weakRef);  // unchecked: a pending exception is on its way to Java
    }
    m_weakRef = taken;
}

void WeakRefBase::Set(jobject obj) {
    if (JNIEnv* env = obj || m_weakRef ? VM::GetEnv() : nullptr) {
        Set(env, obj);
    }
}

}
