/*
 * Makes Java wrappers from an object's weak id and reads the id back out of them.
 */
#include "jni/WeakIdMarshalling.h"

#include "jni/JObject.h"

namespace morvik::fx {

jni::ObjectBase NewJavaWrapper(NativeWeakIdReferencedBase& object, const jni::Class& wrapperClass) {
    const NativeWeakId id = object.GetNativeWeakId();
    // Code 0 means there is no id to hand out, so no wrapper is made.
    if (id.code == 0) {
        return {};
    }
    jni::ObjectBase wrapper = wrapperClass.NewInstance(id.index, id.code, object.IsStrongReference());
    // Gives back the holder counted for a wrapper that could not be created.
    if (!wrapper.IsSet()) {
        object.CloseNativeWeakId();
    }
    return wrapper;
}

NativeWeakId GetWrappedId(const jni::ObjectBase& wrapper) {
    return wrapper.GetField<NativeWeakId>("mNativeWeakId").Get();
}

}

namespace morvik::jni {

NativeWeakId TypeMarshal<NativeWeakId>::Unmarshal(const JavaForm& id) {
    return {id.GetField<uint32_t>("mIdValue").Get(), id.GetField<int32_t>("mIdCode").Get()};
}

}
