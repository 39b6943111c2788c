/*
 * Formats a message and hands it to one place: the sink that is set, or else standard error. A
 * sink gets messages of every priority. The level from the environment is read once, at the first
 * message, and filters only what goes to standard error.
 */
#include "android/log.h"

#include "platform/LogSink.h"
#include "system/Environment.h"

#include <strings.h>

#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <string>
#include <utility>

namespace morvik::platform {
namespace {

struct Level {
    int priority;
    const char* name;
    char letter;
};

// "silent" lies one above fatal, so that even fatal messages fall below it.
constexpr Level levels[] = {{ANDROID_LOG_VERBOSE, "verbose", 'V'}, {ANDROID_LOG_DEBUG, "debug", 'D'},
                            {ANDROID_LOG_INFO, "info", 'I'},       {ANDROID_LOG_WARN, "warning", 'W'},
                            {ANDROID_LOG_ERROR, "error", 'E'},     {ANDROID_LOG_FATAL, "fatal", 'F'},
                            {ANDROID_LOG_FATAL + 1, "silent", '?'}};

// Upper and lower case are the same here. An unset or unknown level leaves errors and worse.
int LowestPriorityWritten() {
    const std::string wanted(Environment("MORVIK_LOG"));
    for (const Level& level : levels) {
        if (strcasecmp(wanted.c_str(), level.name) == 0) {
            return level.priority;
        }
    }
    return ANDROID_LOG_ERROR;
}

char LetterOf(int priority) {
    for (const Level& level : levels) {
        if (level.priority == priority) {
            return level.letter;
        }
    }
    return '?';
}

struct SinkSlot {
    std::mutex mutex;
    LogSink sink;
};

// Never destroyed, so that code that runs during exit can still log.
SinkSlot& Slot() {
    static SinkSlot& slot = *new SinkSlot;
    return slot;
}

// A copy, so that the sink runs without the lock and may set another one itself.
LogSink CurrentSink() {
    std::lock_guard lock(Slot().mutex);
    return Slot().sink;
}

std::string Format(const char* format, va_list arguments) {
    char* formatted = nullptr;
    const int length = vasprintf(&formatted, format, arguments);
    // After a failure the pointer has no defined value and must not be freed. The bare format is
    // logged instead.
    if (length < 0) {
        return format;
    }
    std::string text(formatted, length);
    std::free(formatted);
    return text;
}

void WriteLine(int priority, std::string_view tag, std::string_view text) {
    while (text.ends_with('\n')) {
        text.remove_suffix(1);
    }
    std::string line{LetterOf(priority), '/'};
    line.append(tag).append(": ").append(text).append("\n");
    std::fwrite(line.data(), 1, line.size(), stderr);  // in one piece, so that the lines of threads don't mix
}

}

// Returns the sink it replaces, for the caller to put back. An empty one brings back standard
// error.
LogSink SetLogSink(LogSink sink) {
    std::lock_guard lock(Slot().mutex);
    return std::exchange(Slot().sink, std::move(sink));
}

}

int __android_log_print(int priority, const char* tag, const char* format, ...) {
    using namespace morvik::platform;
    static const int lowestPriority = LowestPriorityWritten();
    LogSink sink = CurrentSink();
    if (!sink) {
        if (priority < lowestPriority) {
            return 0;
        }
        sink = WriteLine;
    }

    va_list arguments;
    va_start(arguments, format);
    const std::string text = Format(format, arguments);
    va_end(arguments);
    sink(priority, tag ? tag : "", text);
    return 1;
}
