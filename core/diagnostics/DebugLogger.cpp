/*
 * Turns a trace into one line for the Android log or for standard output. The Android sink takes
 * every level and maps it to a priority, while the console sink drops what lies below its minimum.
 */
#include "core/diagnostics/DebugLogger.h"

#include "core/threads/ThreadId.h"

#include <android/log.h>

#include <cstdio>

namespace morvik {
namespace {

constexpr char kTag[] = "tilano";

int PriorityOf(TraceLevel::Enum level) {
    // In the order of TraceLevel, where Info comes before Debug. KnownOrInfo keeps the index in
    // range: level 7 reads entry 1, ANDROID_LOG_INFO.
    constexpr int kPriorities[] = {ANDROID_LOG_VERBOSE, ANDROID_LOG_INFO, ANDROID_LOG_DEBUG, ANDROID_LOG_WARN,
                                   ANDROID_LOG_ERROR};
    return kPriorities[TraceLevel::KnownOrInfo(level)];
}

const char* Printable(const char* file) {
    // Traces made by the static Debug::Trace have no file, and printf's "%s" must not get a null
    // pointer.
    return file ? file : "(null)";
}

}

void DebuggerLogger::PlatformTrace(TraceLevel::Enum level, const char* text) {
    __android_log_print(PriorityOf(level), kTag, "(1.2213) <%d> %s", GetTid(), text);
}

void DebuggerLogger::PlatformTrace(TraceLevel::Enum level, const char* file, int line, const char* text) {
    __android_log_print(PriorityOf(level), kTag, "(1.2213) <%d> %s(%d): %s", GetTid(), Printable(file), line, text);
}

void ConsoleDebugLogger::PlatformTrace(TraceLevel::Enum level, const char* text) {
    if (level >= m_minimumLevel) {
        std::printf("%s tilano\r\n", text);
    }
}

void ConsoleDebugLogger::PlatformTrace(TraceLevel::Enum level, const char* file, int line, const char* text) {
    if (level >= m_minimumLevel) {
        std::printf("%s(%d): %s tilano\r\n", Printable(file), line, text);
    }
}

}
