#pragma once

#include "core/diagnostics/Trace.h"

#include <exception>

namespace morvik::zarvo {

// For calls of the application's listeners: an exception of theirs would end the render thread, or leave an export half
// way.
template <class Call>
void CallOut(const Call& call) {
    try {
        call();
    } catch (const std::exception& exception) {
        Debug::Trace(TraceLevel::Error, "A listener threw: %s\n", exception.what());
    }
}

}
