#pragma once

#include "host/FxHost.h"
#include "jni/JObject.h"

namespace morvik::fx {

// Opens a native with which an application can begin to use the scene layer: a static one that makes an object, or
// leaves something with the host. All others need an object that one of these has made, or leave nothing behind.
class EntryCall : public jni::NativeCall {
public:
    explicit EntryCall(JNIEnv* env) : NativeCall(env) {}

    // Null when it cannot start.
    FxHost* GetHost() const { return m_host; }

private:
    FxHost* const m_host = FxHost::GetHostForApplication();
};

}
