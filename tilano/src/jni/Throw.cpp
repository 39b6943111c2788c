#include "jni/Throw.h"

#include "core/diagnostics/Trace.h"
#include "jni/CheckedCalls.h"
#include "jni/JObject.h"
#include "jni/Terminated.h"

namespace morvik::jni {
namespace {

constexpr char invalidIdDocumentation[] = "docs/java-bridge.md";

void ThrowNow(JNIEnv* env, const StringJava& className, const StringJava& message) {
    const LocalReferenceScope scope(env);
    const Terminated javaExceptionClassName(className);
    jclass exceptionClass = CHECKED_IN_UNIT(env->FindClass(javaExceptionClassName.CStr()));
    if (!exceptionClass) {
        Debug::Trace(TraceLevel::Error, "Unable to find exception class\n");
    } else if (env->ThrowNew(exceptionClass, Terminated(message).CStr()) != JNI_OK) {
        Debug::Trace(TraceLevel::Error, "Unable to throw instance of exception class\n");
    }
}

}

void Throw(const StringJava& javaExceptionClassName, const StringJava& message) {
    if (NativeCall* call = NativeCall::Current()) {
        call->Throw(javaExceptionClassName, message);
    } else if (JNIEnv* env = VM::GetEnv()) {
        ThrowNow(env, javaExceptionClassName, message);
    }
}

void ThrowInvalidWeakId() {
    Throw(kNullPointerException,
          Format("NativeId is invalid. For more information please follow this link: %s?FwLink=1 ",
                 invalidIdDocumentation));
    Debug::Trace(TraceLevel::Debug, "Throwing Java NullPointerException\n");
}

void FatalError(const StringJava& message) {
    if (JNIEnv* env = VM::GetEnv()) {
        env->FatalError(Terminated(message).CStr());
    }
    std::abort();
}

void SystemExit(int32_t code) {
    thread_local bool entered = false;
    if (std::exchange(entered, true)) {
        std::abort();  // System.exit itself threw, and asking it again would never end
    }
    java::lang::System.CallStatic("exit", code);
    entered = false;
}

void GarbageCollect() {
    java::lang::System.CallStatic("gc");
}

}
