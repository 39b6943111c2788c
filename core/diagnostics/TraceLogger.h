#pragma once

#include "core/diagnostics/TraceLevel.h"
#include "core/text/StringEncoded.h"
#include "core/threads/Mutex.h"

namespace morvik {

// Takes all traces while it lives, in place of the platform's log, and counts the errors among them.
// Other threads trace at any time, so the most derived class calls Subscribe last in its constructor and
// Unsubscribe first in its destructor.
class TraceLogger {
public:
    virtual ~TraceLogger() { Unsubscribe(); }

    // Sets the lowest level that is logged, and forgets the errors counted so far.
    virtual bool Initialize(TraceLevel::Enum minimumLevel);

    // "[Warning]" and so on.
    static String GetTraceLevelString(TraceLevel::Enum level);

protected:
    TraceLogger() = default;

    void Subscribe();
    void Unsubscribe();

    // Called in this order under m_mutex, for as long as they return true.
    virtual bool LogPrefix(TraceLevel::Enum /*level*/) { return true; }
    virtual bool LogContent(TraceLevel::Enum /*level*/, const char* /*text*/) { return true; }
    virtual bool LogPostfix(TraceLevel::Enum /*level*/) { return true; }

    Mutex m_mutex;  // taken after the trace event's: never trace while holding it
    unsigned m_errorCount = 0;

private:
    void OnTraceEvent(TraceLevel::Enum level, const char* text);

    TraceLevel::Enum m_minimumLevel = TraceLevel::Info;
};

}
