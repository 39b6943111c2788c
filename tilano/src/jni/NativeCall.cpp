#include "jni/NativeCall.h"

#include "jni/CoreMarshalling.h"
#include "jni/VM.h"

namespace morvik::jni {
namespace {

thread_local NativeCall* innermostCall = nullptr;

}

NativeCall::NativeCall(JNIEnv* env) : m_env(env), m_outer(std::exchange(innermostCall, this)) {
    VM::Set(env);
}

NativeCall::~NativeCall() {
    m_held.clear();  // destructors may call Java
    if (!m_exceptionClassName.IsNull() && !m_env->ExceptionCheck()) {
        innermostCall = nullptr;  // so that it is thrown now, not left to an outer native
        jni::Throw(m_exceptionClassName, m_message);
    }
    innermostCall = m_outer;
}

NativeCall* NativeCall::Current() {
    return innermostCall;
}

void NativeCall::Throw(const StringJava& javaExceptionClassName, const StringJava& message) {
    if (m_exceptionClassName.IsNull()) {
        m_exceptionClassName = javaExceptionClassName.Buffered();
        m_message = message.Buffered();
    }
}

String NativeCall::String(jstring text) const {
    return As<morvik::String>(text);
}

}
