#pragma once

#include "core/diagnostics/TraceLevel.h"

namespace morvik {

// The sink that takes the traces while nobody subscribes to them. Any thread may call it.
class IDebugLogger {
public:
    virtual ~IDebugLogger() = default;

    virtual void PlatformTrace(TraceLevel::Enum level, const char* text) = 0;
    // `file` is null unless the call site knows its place.
    virtual void PlatformTrace(TraceLevel::Enum level, const char* /*file*/, int /*line*/, const char* text) {
        PlatformTrace(level, text);
    }
};

// Writes to the platform's log.
class DebuggerLogger : public IDebugLogger {
public:
    void PlatformTrace(TraceLevel::Enum level, const char* text) override;
    void PlatformTrace(TraceLevel::Enum level, const char* file, int line, const char* text) override;
};

// Writes to standard output.
class ConsoleDebugLogger : public IDebugLogger {
public:
    explicit ConsoleDebugLogger(TraceLevel::Enum minimumLevel = TraceLevel::Info) : m_minimumLevel(minimumLevel) {}

    void PlatformTrace(TraceLevel::Enum level, const char* text) override;
    void PlatformTrace(TraceLevel::Enum level, const char* file, int line, const char* text) override;

private:
    TraceLevel::Enum m_minimumLevel;
};

}
