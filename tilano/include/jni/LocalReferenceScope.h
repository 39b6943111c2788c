#pragma once

#include <jni.h>

namespace morvik::jni {

// Frees the local references that this thread makes while it lives.
class LocalReferenceScope {
public:
    // Does nothing without an environment.
    explicit LocalReferenceScope(JNIEnv* env, jint capacity = 1);
    ~LocalReferenceScope();
    LocalReferenceScope(const LocalReferenceScope&) = delete;
    LocalReferenceScope& operator=(const LocalReferenceScope&) = delete;

private:
    JNIEnv* m_env;  // null unless a frame was pushed
};

}
