/*
 * Lets Java queue a callback for the render thread and get a future back at once. The native
 * checks both Java methods first, then Execute posts a job that runs the callback and sets the
 * future with its result.
 */
#include "jni/FxRunAsync.h"

#include "host/HostCalls.h"
#include "jni/FxNatives.h"

namespace morvik::fx {

namespace {

jni::ObjectBase Run(const FxRunAsync::JavaCallback& callback) {
    JavaCallbackScope scope;
    return callback.Call<jni::ObjectBase>("run");
}

bool HasSetMethod(const FxFuture& future) {
    // A failed JNI lookup leaves an exception pending; the handler takes it, so that a missing
    // method becomes plain false.
    jni::FlagExceptionHandler missingIsNoError;
    return static_cast<bool>(future.GetJavaObject().GetMethod<void(jni::ObjectBase)>("set"));
}

}

void FxRunAsync::Execute(const Ref<FxFuture>& future, const JavaCallback& callback) {
    Post(Rule::Timeline, [future, callback] { future->Set(Run(callback)); });
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxRunAsync_Execute(JNIEnv* env, jclass,
                                                                                 jobject javaCallback) {
    const EntryCall call(env);
    const FxRunAsync::JavaCallback callback(javaCallback);
    if (!callback.IsSet()) {
        jni::Throw(jni::kIllegalArgumentException, "Missing function 'ReturnT FxRunAsync.IFxRunAsync.run()'");
        return nullptr;
    }
    const Ref<FxFuture> future = FxFuture::Create();
    // Checked before posting, while the Java caller is still there to receive the exception.
    if (!HasSetMethod(*future)) {
        jni::Throw(jni::kIllegalArgumentException, "Missing function 'void FxFuture<T>.set(T)'");
        return nullptr;
    }
    FxRunAsync::Execute(future, callback);
    return call.Return(future);
}

}
