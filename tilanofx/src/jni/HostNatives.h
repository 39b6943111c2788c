#pragma once

#include "host/FxHost.h"
#include "jni/JObject.h"

namespace morvik::fx {

// A whole static native: calls the host with the arguments converted to its parameters' types. False when the host
// cannot start.
template <class... Parameters, class... Js>
jboolean ForwardToHost(JNIEnv* env, void (FxHost::*operation)(Parameters...), Js... arguments) {
    jni::NativeCall call(env);
    FxHost* host = FxHost::GetHost();
    if (host) {
        (host->*operation)(call.As<std::remove_cvref_t<Parameters>>(arguments)...);
    }
    return host != nullptr;
}

}
