#pragma once

#include <jni.h>

#include <functional>

namespace morvik::platform {

// Leaves a new exception of that class ("java/lang/IllegalStateException") pending.
void ThrowJava(JNIEnv* env, const char* className, const char* message);

// A function that keeps a java.lang.Runnable and runs it, from any thread; empty for null.
// What the runnable throws is logged and goes no further.
std::function<void()> FromRunnable(JNIEnv* env, jobject runnable);

}
