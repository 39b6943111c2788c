#include "jni/ExceptionHandler.h"

#include "core/diagnostics/Trace.h"
#include "jni/Throw.h"

#include <utility>

namespace morvik::jni {
namespace {

constexpr int32_t unhandledExitCode = -1;

thread_local ExceptionHandler* gtl_exceptionHandler = nullptr;  // the innermost

}

ExceptionHandler::ExceptionHandler() : m_previous(std::exchange(gtl_exceptionHandler, this)) {}

ExceptionHandler::~ExceptionHandler() {
    gtl_exceptionHandler = m_previous;
}

int ExceptionHandler::CheckForException(JNIEnv* env, const char* phase, const CallSite& site) {
    if (!env->ExceptionCheck()) {
        return 0;
    }
    env->ExceptionDescribe();
    env->ExceptionClear();
    Debug::Trace(TraceLevel::Error, "Java exception occurred\n");
    Debug::Trace(TraceLevel::Error, "Java exception occurred %s JNI call: %s:%i: %s\n", phase, site.file, site.line,
                 site.text);
    for (ExceptionHandler* handler = gtl_exceptionHandler; handler; handler = handler->m_previous) {
        if (const int taken = handler->OnException()) {
            return taken;
        }
    }
    Debug::Trace(TraceLevel::Error, "Java exception unhandled\n");
    SystemExit(unhandledExitCode);
    return 0;
}

int FlagExceptionHandler::OnException() {
    m_occurred = true;
    return 1;
}

int AssertExceptionHandler::OnException() {
    Debug::Trace(TraceLevel::Error, "Java exception occurred\n");
    return 1;
}

}
