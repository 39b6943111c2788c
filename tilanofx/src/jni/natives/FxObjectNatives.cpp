#include "jni/FxNatives.h"
#include "object/TypeRegistry.h"

namespace morvik::jni {

constexpr StaticClass<"com/korvi/morvik/fx/FxObject$ChildIterator"> javaChildIterator;

template <>
struct TypeMarshal<Ref<fx::FxObject::ChildIterator>> : HandleMarshal<fx::FxObject::ChildIterator, javaChildIterator> {};

}

namespace morvik::fx {

namespace {

constexpr char FX_EXCEPTION_CLASS[] = "com/korvi/morvik/fx/FxException";

struct TypeSearch {
    Ref<FxObject> object;  // null, with an exception on its way, when there is nothing to search for or in
    Guid typeId;
};

TypeSearch ResolveTypeSearch(jobject self, jclass type) {
    const jni::Class javaClass(type);
    const Guid typeId = TypeRegistry::LookupTypeIdFromJavaWrapperClass(javaClass);
    if (typeId.IsNull()) {
        jni::Throw(FX_EXCEPTION_CLASS,
                   Format("Class not found in type registry: %s", type ? javaClass.GetName() : "null"));
        return {};
    }
    return {jni::GetCheckedPointer<FxObject>(self), typeId};
}

bool CheckNames(jobjectArray names) {
    if (!names) {
        jni::Throw(jni::kNullPointerException, "Null string array is invalid.");
    }
    return names != nullptr;
}

}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_morvik_fx_FxObject_getName(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxObject::GetName);
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_morvik_fx_FxObject_getFullID(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxObject::GetFullID);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxObject_getParent(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxObject::GetParent);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxObject_getChildCount(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxObject::GetChildCount);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxObject_getDescendantCount(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxObject::GetDescendantCount);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxObject_getChildCountByType(JNIEnv* env, jobject self,
                                                                                        jclass type) {
    jni::NativeCall call(env);
    const auto [object, typeId] = ResolveTypeSearch(self, type);
    return object ? call.Return(object->GetChildCountByType(typeId)) : 0;
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_morvik_fx_FxObject_getDescendantCountByType(JNIEnv* env, jobject self,
                                                                                             jclass type) {
    jni::NativeCall call(env);
    const auto [object, typeId] = ResolveTypeSearch(self, type);
    return object ? call.Return(object->GetDescendantCountByType(typeId)) : 0;
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxObject_getChild(JNIEnv* env, jobject self,
                                                                                jstring name) {
    jni::NativeCall call(env);
    const auto object = call.Object<FxObject>(self);
    return object ? call.Return(object->GetChild(call.String(name))) : nullptr;
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxObject_getDescendant(JNIEnv* env, jobject self,
                                                                                     jstring name) {
    jni::NativeCall call(env);
    const auto object = call.Object<FxObject>(self);
    return object ? call.Return(object->GetDescendant(call.String(name))) : nullptr;
}

extern "C" JNIEXPORT jobjectArray JNICALL Java_com_korvi_morvik_fx_FxObject_getChildren(JNIEnv* env, jobject self,
                                                                                        jobjectArray names) {
    jni::NativeCall call(env);
    return CheckNames(names) ? call.Forward(self, &FxObject::GetChildren, names) : nullptr;
}

extern "C" JNIEXPORT jobjectArray JNICALL Java_com_korvi_morvik_fx_FxObject_getDescendants(JNIEnv* env, jobject self,
                                                                                           jobjectArray names) {
    jni::NativeCall call(env);
    return CheckNames(names) ? call.Forward(self, &FxObject::GetDescendants, names) : nullptr;
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxObject_getChildByType(JNIEnv* env, jobject self,
                                                                                      jclass type, jint index) {
    jni::NativeCall call(env);
    const auto [object, typeId] = ResolveTypeSearch(self, type);
    return object ? call.Return(object->GetChildByType(typeId, index, FxObject::kChildrenOnly)) : nullptr;
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxObject_getDescendantByType(JNIEnv* env, jobject self,
                                                                                           jclass type, jint index) {
    jni::NativeCall call(env);
    const auto [object, typeId] = ResolveTypeSearch(self, type);
    return object ? call.Return(object->GetChildByType(typeId, index, FxObject::kWholeSubtree)) : nullptr;
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxObject_getChildIterator(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxObject::GetChildIterator);
}

// ---- FxObject.ChildIterator

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxObject_00024ChildIterator_isBeginning(JNIEnv* env,
                                                                                                       jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxObject::ChildIterator::IsBeginning);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxObject_00024ChildIterator_isEnd(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxObject::ChildIterator::IsEnd);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxObject_00024ChildIterator_get(JNIEnv* env,
                                                                                              jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxObject::ChildIterator::Get);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxObject_00024ChildIterator_next(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxObject::ChildIterator::Next);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxObject_00024ChildIterator_previous(JNIEnv* env,
                                                                                                jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxObject::ChildIterator::Previous);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxObject_00024ChildIterator_goToBeginning(JNIEnv* env,
                                                                                                     jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxObject::ChildIterator::GoToBeginning);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxObject_00024ChildIterator_goToEnd(JNIEnv* env,
                                                                                               jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxObject::ChildIterator::GoToEnd);
}

}
