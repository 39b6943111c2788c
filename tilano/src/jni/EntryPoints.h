#pragma once

#include <jni.h>

namespace morvik::jni {

// The functions of JNIEnv for the primitive JNI type J.
template <class J>
struct EntryPoints;

#define DEFINE_ENTRY_POINTS(J, Name)                                                 \
    template <>                                                                      \
    struct EntryPoints<J> {                                                          \
        static constexpr auto callMethod = &JNIEnv::Call##Name##MethodA;             \
        static constexpr auto callStaticMethod = &JNIEnv::CallStatic##Name##MethodA; \
        static constexpr auto getField = &JNIEnv::Get##Name##Field;                  \
        static constexpr auto setField = &JNIEnv::Set##Name##Field;                  \
        static constexpr auto newArray = &JNIEnv::New##Name##Array;                  \
        static constexpr auto getArrayRegion = &JNIEnv::Get##Name##ArrayRegion;      \
        static constexpr auto setArrayRegion = &JNIEnv::Set##Name##ArrayRegion;      \
    }

DEFINE_ENTRY_POINTS(jboolean, Boolean);
DEFINE_ENTRY_POINTS(jbyte, Byte);
DEFINE_ENTRY_POINTS(jint, Int);
DEFINE_ENTRY_POINTS(jlong, Long);
DEFINE_ENTRY_POINTS(jfloat, Float);
DEFINE_ENTRY_POINTS(jdouble, Double);

#undef DEFINE_ENTRY_POINTS

}
