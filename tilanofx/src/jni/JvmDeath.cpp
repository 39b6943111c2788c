/*
 * Subscribes to the VM death event of JVMTI and calls one stored function from it. The function is
 * global because the event brings no user data.
 */
#include "jni/JvmDeath.h"

#include "core/diagnostics/Trace.h"
#include "jni/VM.h"

#include <jvmti.h>

#include <atomic>

namespace morvik::fx {

namespace {

std::atomic<void (*)()> s_function = nullptr;

void JNICALL OnVmDeath(jvmtiEnv*, JNIEnv*) {
    s_function.load()();
}

bool Subscribe(JavaVM& vm) {
    jvmtiEnv* tools = nullptr;
    const jvmtiEventCallbacks callbacks{.VMDeath = OnVmDeath};
    // Each step runs only if the one before succeeded, and the callback is in place before its
    // event is enabled.
    return vm.GetEnv(reinterpret_cast<void**>(&tools), JVMTI_VERSION_1_0) == JNI_OK &&
           tools->SetEventCallbacks(&callbacks, sizeof(callbacks)) == JVMTI_ERROR_NONE &&
           tools->SetEventNotificationMode(JVMTI_ENABLE, JVMTI_EVENT_VM_DEATH, nullptr) == JVMTI_ERROR_NONE;
}

}

void CallAtJvmDeath(void (*function)()) {
    void (*none)() = nullptr;
    // The function is stored before subscribing, so OnVmDeath cannot load null.
    if (jni::VM::GetEnv() && s_function.compare_exchange_strong(none, function) && !Subscribe(*jni::VM::Get())) {
        Debug::Trace(TraceLevel::Warning, "[FxHost] This JVM does not tell when it ends\n");
    }
}

}
