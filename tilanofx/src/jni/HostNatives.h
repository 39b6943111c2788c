#pragma once

#include "jni/EntryCall.h"

namespace morvik::fx {

// A whole static native: calls the host with the arguments converted to its parameters' types. False when the host
// cannot start.
template <class... Parameters, class... Js>
jboolean ForwardToHost(JNIEnv* env, void (FxHost::*operation)(Parameters...), Js... arguments) {
    const EntryCall call(env);
    FxHost* host = call.GetHost();
    if (host) {
        (host->*operation)(call.As<std::remove_cvref_t<Parameters>>(arguments)...);
    }
    return host != nullptr;
}

}
