#pragma once

#include "core/diagnostics/Trace.h"

namespace morvik::zarvo {

// Written only while the debug flag is on.
template <class... Arguments>
void TraceVerbose(const char* format, const Arguments&... arguments) {
    if (Debug::GetDebugFlag()) {
        Debug::Trace(TraceLevel::Verbose, format, arguments...);
    }
}

}
