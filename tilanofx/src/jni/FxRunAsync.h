#pragma once

#include "jni/FxFuture.h"

namespace morvik::fx {

// Runs Java code on the render thread, where the whole scene stands still for it.
class FxRunAsync {
public:
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxRunAsync$IFxRunAsync"> s_javaCallbackClass{};
    using JavaCallback = jni::Object<s_javaCallbackClass>;

    // Posts the call by the timeline rule. The future gets what the callback returns, or null if it throws.
    static void Execute(const Ref<FxFuture>& future, const JavaCallback& callback);
};

}
