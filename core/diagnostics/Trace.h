#pragma once

#include "core/diagnostics/TraceLevel.h"
#include "core/text/StringEncoded.h"

namespace morvik {

class IDebugLogger;
class event_Locks;
template <class Signature, class Locks>
class event;

// Raised with each trace's level and UTF-8 text, one trace at a time.
using TraceEvent = event<void(TraceLevel::Enum, const char*), event_Locks>;

// The way in for all diagnostics, from any thread:
//     Debug::Trace(TraceLevel::Error, "[Timeline] no marker %s in %d frames\n", name, count);
// A trace goes to the subscribers of OnTrace or, when there are none, to the installed sink.
// An object of this class is a call site that knows its place in the source.
class Debug {
public:
    explicit Debug(TraceLevel::Enum level, const char* file = nullptr, int line = 0, const char* function = nullptr)
        : m_level(level), m_file(file), m_line(line), m_function(function) {}

    // UTF-8 text, taken as it stands: "%" means nothing here.
    static void Trace(TraceLevel::Enum level, const char* text) { Debug(level).Trace(text); }
    void Trace(const char* text) const;

    // Formats as printf does. "%s" takes C strings, std::string and our strings of any encoding.
    template <class... Arguments>
    static void Trace(TraceLevel::Enum level, const char* format, const Arguments&... arguments) {
        Debug(level).Trace(format, arguments...);
    }
    template <class... Arguments>
    void Trace(const char* format, const Arguments&... arguments) const {
        TraceFormatted(format, std::array<FormatArgument, sizeof...(Arguments)>{FormatArgument(arguments)...});
    }

    const char* GetFunction() const { return m_function; }

    static TraceEvent& OnTrace();
    // "Warning" and so on.
    static String GetTraceLevelString(TraceLevel::Enum level);

    // The sink: at first the platform's log. The caller keeps its own alive.
    static IDebugLogger& Instance();
    static void SetLogger(IDebugLogger& logger);

    // Switches optional traces on.
    static void SetDebugFlag(bool on);
    static bool GetDebugFlag();

private:
    void TraceFormatted(const char* format, FormatArguments arguments) const;

    TraceLevel::Enum m_level;
    const char* m_file;
    int m_line;
    const char* m_function;
};

}
