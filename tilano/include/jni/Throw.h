#pragma once

#include "core/text/StringEncoded.h"

namespace morvik::jni {

inline constexpr char kIllegalArgumentException[] = "java/lang/IllegalArgumentException";
inline constexpr char kIllegalStateException[] = "java/lang/IllegalStateException";
inline constexpr char kNullPointerException[] = "java/lang/NullPointerException";

// Throws to the Java caller. Inside a NativeCall the first exception asked for is thrown as the native returns, and
// Java may be called until then. Elsewhere it is pending at once, and the next call into Java takes it for its own.
void Throw(const StringJava& javaExceptionClassName, const StringJava& message);

// For a Java wrapper whose native object is gone.
void ThrowInvalidWeakId();

[[noreturn]] void FatalError(const StringJava& message);

// System.exit and System.gc.
void SystemExit(int32_t code);
void GarbageCollect();

}
