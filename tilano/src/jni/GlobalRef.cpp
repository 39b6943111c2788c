#include "jni/GlobalRef.h"

#include "jni/CheckedCalls.h"
#include "jni/Method.h"

namespace morvik::jni {

GlobalRef& GlobalRef::operator=(const GlobalRef& other) {
    Set(other.Get());
    return *this;
}

GlobalRef& GlobalRef::operator=(GlobalRef&& other) noexcept {
    GlobalRef taken(std::move(other));
    std::swap(m_obj, taken.m_obj);
    return *this;
}

GlobalRef::~GlobalRef() {
    Set(nullptr);
}

void GlobalRef::Set(jobject obj) {
    JNIEnv* env = obj != m_obj ? VM::GetEnv() : nullptr;
    if (!env) {
        return;
    }
    jobject taken = obj ? CHECKED_IN_WRAPPER(env->NewGlobalRef(obj)) : nullptr;
    if (m_obj) {
        env->DeleteGlobalRef(m_obj);  // unchecked: a pending exception is on its way to Java
    }
    m_obj = taken;
}

jobject GlobalRef::SetOnce(jobject obj) const {
    GlobalRef candidate(obj);
    jobject held = nullptr;
    if (std::atomic_ref(m_obj).compare_exchange_strong(held, candidate.m_obj)) {
        return std::exchange(candidate.m_obj, nullptr);
    }
    return held;
}

jobject GlobalRef::GetIfSetOnce() const {
    return std::atomic_ref(m_obj).load();
}

jobject GlobalRef::NewLocalRef() const {
    const GlobalRef& wrapValue = *this;
    JNIEnv* env = IsSet() ? VM::GetEnv() : nullptr;
    return env ? CHECKED_IN_WRAPPER(env->NewLocalRef(wrapValue.Get())) : nullptr;
}

bool GlobalRef::operator==(const GlobalRef& other) const {
    if (Get() == other.Get()) {
        return true;
    }
    JNIEnv* env = IsSet() && other.IsSet() ? VM::GetEnv() : nullptr;
    if (!env) {
        return false;
    }
    return CHECKED_IN_UNIT(env->IsSameObject(Get(), other.Get())) ||
           ObjectBase(*this).Call<bool>("equals", ObjectBase(other));
}

}
