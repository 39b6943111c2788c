/*
 * Creates, reads and fills Java arrays through JNI. The element type selects the matching entry
 * points, so one template serves all primitive arrays, while object arrays go element by element.
 * Each function first asks for the thread's environment and gives an empty result, or does
 * nothing, when there is none. The checked-call macros use a local variable that must be named
 * env.
 */
#include "jni/Array.h"

#include "jni/CheckedCalls.h"
#include "jni/EntryPoints.h"
#include "jni/LocalReferenceScope.h"
#include "jni/VM.h"

namespace morvik::jni {
namespace {

// The cast is unchecked, so the array must really have elements of type J.
template <class J>
auto ArrayOf(const GlobalRef& array) {
    return static_cast<typename JniArray<J>::Type>(array.Get());
}

}

// A null reference counts as an array of length 0.
int32_t GetArrayLength(const GlobalRef& wrapValue) {
    JNIEnv* env = wrapValue.IsSet() ? VM::GetEnv() : nullptr;
    if (!env) {
        return 0;
    }
    return CHECKED_IN_WRAPPER_AS("env->GetArrayLength(wrapValue.Get())",
                                 env->GetArrayLength(static_cast<jarray>(wrapValue.Get())));
}

template <class J>
ObjectBase PrimitiveArray<J>::New(std::span<const J> values) {
    JNIEnv* env = VM::GetEnv();
    if (!env) {
        return {};
    }
    // Frees the local reference on return. The result is constructed before that, while the array
    // is still valid.
    const LocalReferenceScope scope(env);
    const auto size = static_cast<jsize>(values.size());
    const auto array = CHECKED_IN_WRAPPER_AS("(env->*FNewArray)(size)", (env->*EntryPoints<J>::newArray)(size));
    if (array) {
        CHECKED_IN_WRAPPER((env->*EntryPoints<J>::setArrayRegion)(array, 0, size, values.data()));
    }
    return ObjectBase(array);
}

template <class J>
List<J> PrimitiveArray<J>::Read(const GlobalRef& array) {
    // Sized to the whole array first; if the read is refused, the caller gets an empty list.
    List<J> values(GetArrayLength(array));
    return Read(array, 0, values) ? std::move(values) : List<J>();
}

template <class J>
bool PrimitiveArray<J>::Read(const GlobalRef& array, int32_t first, std::span<J> values) {
    JNIEnv* env = VM::GetEnv();
    // Requests outside the array fail before any copying: first 3 with 2 values needs a length of
    // 5.
    if (!env || first < 0 || first + std::ssize(values) > GetArrayLength(array)) {
        return false;
    }
    // An empty range that passes the check succeeds without a JNI call.
    if (const auto size = static_cast<jsize>(values.size())) {
        CHECKED_IN_WRAPPER((env->*EntryPoints<J>::getArrayRegion)(ArrayOf<J>(array), first, size, values.data()));
    }
    return true;
}

// The template bodies are only in this source, so another element type needs its own line here to
// link.
template struct PrimitiveArray<jboolean>;
template struct PrimitiveArray<jbyte>;
template struct PrimitiveArray<jint>;
template struct PrimitiveArray<jlong>;
template struct PrimitiveArray<jfloat>;
template struct PrimitiveArray<jdouble>;

ObjectBase ObjectArray::New(const Class& elementClass, size_t size) {
    JNIEnv* env = VM::GetEnv();
    if (!env) {
        return {};
    }
    const LocalReferenceScope scope(env);
    return ObjectBase(
        CHECKED_IN_WRAPPER_AS("env->NewObjectArray(size, Convert<TNative>::WrapType::GetStaticClass().Get(), NULL)",
                              env->NewObjectArray(static_cast<jsize>(size), elementClass.GetClass(), nullptr)));
}

// Returns a local reference, which the caller has to release.
jobject ObjectArray::Load(const GlobalRef& array, int32_t index) {
    JNIEnv* env = VM::GetEnv();
    return env ? CHECKED_IN_WRAPPER(env->GetObjectArrayElement(ArrayOf<jobject>(array), index)) : nullptr;
}

void ObjectArray::Store(const GlobalRef& array, int32_t index, jobject element) {
    if (JNIEnv* env = VM::GetEnv()) {
        CHECKED_IN_WRAPPER(env->SetObjectArrayElement(ArrayOf<jobject>(array), index, element));
    }
}

}
