#pragma once

#include <jni.h>

#include <string>
#include <string_view>

// JNI's modified UTF-8 writes a character beyond U+FFFF as two surrogates of three bytes each. File names don't.
namespace morvik::platform {

std::string FromModifiedUtf8(std::string_view text);

// In UTF-8; empty for null. A zero character stays JNI's two bytes, so it can't cut a path short.
std::string FromJava(JNIEnv* env, jstring text);

// A local reference to a string of that UTF-8; null with a Java exception.
jstring ToJava(JNIEnv* env, std::string_view text);

}
