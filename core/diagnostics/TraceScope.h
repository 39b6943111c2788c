#pragma once

#include "core/diagnostics/Trace.h"

namespace morvik {

// Traces where a scope begins and ends. The texts must outlive it.
class TraceScope {
public:
    TraceScope(TraceLevel::Enum level, const char* text, const char* file = nullptr, int line = 0,
               const char* function = nullptr)
        : m_site(level, file, line, function), m_text(text) {
        m_site.Trace("Entering %s", m_text);
    }
    TraceScope(const TraceScope&) = delete;
    TraceScope& operator=(const TraceScope&) = delete;
    ~TraceScope() { m_site.Trace("Exiting %s", m_text); }

private:
    Debug m_site;
    const char* m_text;
};

}
