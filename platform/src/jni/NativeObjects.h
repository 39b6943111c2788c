#pragma once

#include <jni.h>

#include <any>
#include <memory>

// The table behind com.korvi.platform.NativeObject. Handles are never used twice, so a Java object that was disposed
// of finds nothing. Any thread may use it.
namespace morvik::platform::native_objects {

// Enters a std::shared_ptr, for a new Java object to take over.
jlong AddAny(std::any object);

// Empty for an unknown handle.
std::any FindAny(jlong handle);

void Remove(jlong handle);

// 0 for null and for an object of another class.
jlong HandleOf(JNIEnv* env, jobject owner);

// 0 for null.
template <class T>
jlong Add(std::shared_ptr<T> object) {
    return object ? AddAny(std::move(object)) : 0;
}

// Null unless the Java object owns an entry that was made as a T.
template <class T>
std::shared_ptr<T> Find(JNIEnv* env, jobject owner) {
    const std::any entry = FindAny(HandleOf(env, owner));
    const auto* object = std::any_cast<std::shared_ptr<T>>(&entry);
    return object ? *object : nullptr;
}

// A local reference to a new owner of the handle, from a constructor that takes the handle first.
// Null with a Java exception; the entry is removed then.
template <class... Arguments>
jobject NewOwner(JNIEnv* env, const char* className, const char* signature, jlong handle, Arguments... arguments) {
    jobject owner = nullptr;
    if (jclass type = env->FindClass(className)) {
        if (jmethodID constructor = env->GetMethodID(type, "<init>", signature)) {
            owner = env->NewObject(type, constructor, handle, arguments...);
        }
        env->DeleteLocalRef(type);
    }
    if (!owner) {
        Remove(handle);
    }
    return owner;
}

}
