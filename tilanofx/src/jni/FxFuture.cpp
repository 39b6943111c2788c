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
    m_isSet = true;
    JavaCallbackScope scope;
    m_future.Call("set", value);
}

}
