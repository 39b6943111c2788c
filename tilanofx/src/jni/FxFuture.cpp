/*
 * Settles a Java future exactly as its native end fares: Set passes a value on, and the destructor
 * cancels what was never set.
 */
#include "jni/FxFuture.h"

#include "jni/JObject.h"
#include "jni/JavaCallbackScope.h"

namespace morvik::fx {

FxFuture::~FxFuture() {
    if (!m_isSet) {
        JavaCallbackScope scope;
        m_future.Call<bool>("cancel", /*mayInterruptIfRunning=*/false);
    }
}

Ref<FxFuture> FxFuture::Create() {
    return MakeRef<FxFuture>(s_javaWrapperClass.NewInstance());
}

void FxFuture::Set(const jni::ObjectBase& value) {
    // Marked before Java is called, so the destructor will not cancel afterwards.
    m_isSet = true;
    JavaCallbackScope scope;
    m_future.Call("set", value);
}

function<void(bool)> Completing(const Ref<FxFuture>& future) {
    if (!future) {
        return {};
    }
    // The capture holds a reference; dropping the callback uncalled can therefore cancel the
    // future.
    return [future](bool value) {
        using jni::java::lang::Boolean;
        future->Set(Boolean.CallStatic<jni::Object<Boolean>>("valueOf", value));
    };
}

}
