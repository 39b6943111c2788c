/*
 * Connects a logger to Debug's trace event and filters what arrives: under m_mutex, OnTraceEvent
 * counts errors, compares the level and runs the Log steps of the derived class.
 */
#include "core/diagnostics/TraceLogger.h"

#include "core/callables/MulticastEvent.h"
#include "core/diagnostics/Trace.h"

namespace morvik {

bool TraceLogger::Initialize(TraceLevel::Enum minimumLevel) {
    AutoLock lock(m_mutex);
    m_minimumLevel = minimumLevel;
    m_errorCount = 0;
    return true;
}

String TraceLogger::GetTraceLevelString(TraceLevel::Enum level) {
    return Format(u"[%s]", Debug::GetTraceLevelString(level));
}

void TraceLogger::Subscribe() {
    Debug::OnTrace().connect(this, &TraceLogger::OnTraceEvent);
}

void TraceLogger::Unsubscribe() {
    Debug::OnTrace().disconnect(this, &TraceLogger::OnTraceEvent);
}

void TraceLogger::OnTraceEvent(TraceLevel::Enum level, const char* text) {
    AutoLock lock(m_mutex);
    // Counted ahead of the level check, so errors that are not logged count too. Only the exact
    // level matches: 5 passes the default minimum but is not counted.
    if (level == TraceLevel::Error) {
        ++m_errorCount;
    }
    if (level >= m_minimumLevel && LogPrefix(level) && LogContent(level, text)) {
        LogPostfix(level);
    }
}

}
