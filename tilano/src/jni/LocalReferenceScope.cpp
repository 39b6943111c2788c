#include "jni/LocalReferenceScope.h"

#include "jni/CheckedCalls.h"

namespace morvik::jni {

LocalReferenceScope::LocalReferenceScope(JNIEnv* env, jint capacity) : m_env(env) {
    if (env && CHECKED_IN_WRAPPER(m_env->PushLocalFrame(capacity)) != JNI_OK) {
        m_env = nullptr;
    }
}

LocalReferenceScope::~LocalReferenceScope() {
    if (m_env) {
        m_env->PopLocalFrame(nullptr);  // unchecked: a pending exception is on its way to Java
    }
}

}
