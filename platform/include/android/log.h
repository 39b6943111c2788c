#pragma once

#include "platform/Export.h"

enum android_LogPriority {
    ANDROID_LOG_VERBOSE = 2,
    ANDROID_LOG_DEBUG,
    ANDROID_LOG_INFO,
    ANDROID_LOG_WARN,
    ANDROID_LOG_ERROR,
    ANDROID_LOG_FATAL,
};

// Writes "W/tag: text" and one line break to stderr. Any thread may call it, also while the process exits.
// Priorities below an error are dropped unless MORVIK_LOG names a lower one: "verbose", "debug", "info" or "warning".
// It may also name "error" or "silent". The engine's warnings are advice to programmers: a shader that is not cached
// yet, a callback that took long. Returns 1 for a message that was written and 0 for any other.
extern "C" MORVIK_PLATFORM_API int __android_log_print(int priority, const char* tag, const char* format, ...)
    __attribute__((format(printf, 3, 4)));
