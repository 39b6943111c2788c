#pragma once

#include <jni.h>

#include <type_traits>

namespace morvik::jni {

// Names a JNI call in the trace of an exception.
struct CallSite {
    const char* file;
    int line;
    const char* text;
};

// While it lives, it is asked whether native code on this thread may go on after a Java exception. Inner handlers are
// asked first. An exception that none takes ends the process with the code -1.
class ExceptionHandler {
public:
    ExceptionHandler();
    virtual ~ExceptionHandler();
    ExceptionHandler(const ExceptionHandler&) = delete;
    ExceptionHandler& operator=(const ExceptionHandler&) = delete;

    // Not 0 takes the exception, which is cleared by now; the call that raised it yields null, 0 or false.
    virtual int OnException() = 0;

    // Traces and clears a pending exception and offers it to the handlers. Returns the answer of the one that took it,
    // or 0 when none was pending.
    static int CheckForException(JNIEnv* env, const char* phase, const CallSite& site);

private:
    ExceptionHandler* m_previous;
};

// For code that can live with a failing Java call.
class FlagExceptionHandler : public ExceptionHandler {
public:
    int OnException() override;
    bool ExceptionOccurred() const { return m_occurred; }

private:
    bool m_occurred = false;
};

// Takes every exception and traces it as an error.
class AssertExceptionHandler : public ExceptionHandler {
public:
    int OnException() override;
};

// Makes a JNI call between two exception checks.
template <class Call>
auto Checked(JNIEnv* env, const CallSite& site, Call call) {
    ExceptionHandler::CheckForException(env, "BEFORE", site);
    if constexpr (std::is_void_v<decltype(call())>) {
        call();
        ExceptionHandler::CheckForException(env, "AFTER", site);
    } else {
        const auto value = call();
        ExceptionHandler::CheckForException(env, "AFTER", site);
        return value;
    }
}

}
