/*
 * Routes traces: the formatting overloads end in TraceFormatted, which builds the text and hands
 * it to Trace, and Trace picks the event or the sink from Instance. The installed sink and the
 * debug flag are atomics, so one thread may set them while others trace.
 */
#include "core/diagnostics/Trace.h"

#include "core/callables/MulticastEvent.h"
#include "core/diagnostics/DebugLogger.h"

#include <atomic>

namespace morvik {
namespace {

std::atomic<IDebugLogger*> s_pLogger = nullptr;
std::atomic<bool> s_pDebugFlag = false;

}

void Debug::Trace(const char* text) const {
    if (!text) {
        return;
    }
    if (!OnTrace().empty()) {
        OnTrace()(m_level, text);
    } else {
        Instance().PlatformTrace(m_level, m_file, m_line, text);
    }
}

void Debug::TraceFormatted(const char* format, FormatArguments arguments) const {
    const auto borrowed = StringUTF8::Borrow(format, StringUTF8::CountNonNullElements(format));
    if (StringUTF8 text = StringUTF8::FormatHelper(borrowed, arguments); text.Terminate()) {
        Trace(text.Pointer());
    }
}

TraceEvent& Debug::OnTrace() {
    // Never deleted, so that destructors of static objects can still trace at exit; the same goes
    // for platformLog.
    static TraceEvent& onTrace = *new TraceEvent;
    return onTrace;
}

IDebugLogger& Debug::Instance() {
    static IDebugLogger& platformLog = *new DebuggerLogger;
    // Read once, so the check and the dereference see the same pointer even if SetLogger runs in
    // between.
    IDebugLogger* installed = s_pLogger;
    return installed ? *installed : platformLog;
}

void Debug::SetLogger(IDebugLogger& logger) {
    s_pLogger = &logger;
}

void Debug::SetDebugFlag(bool on) {
    s_pDebugFlag = on;
}

bool Debug::GetDebugFlag() {
    return s_pDebugFlag;
}

String Debug::GetTraceLevelString(TraceLevel::Enum level) {
    constexpr const char16_t* kNames[] = {u"Verbose", u"Info", u"Debug", u"Warning", u"Error"};
    return String(kNames[TraceLevel::KnownOrInfo(level)]);
}

}
