#pragma once

#include "core/diagnostics/Trace.h"

#include <exception>
#include <optional>
#include <string>

namespace morvik::zarvo {

// For work that asks the application's items: an exception of theirs would end the render thread, or leave an export
// half way. Returns what was thrown.
template <class Work>
std::optional<std::string> CatchFrom(const Work& work) {
    try {
        work();
        return std::nullopt;
    } catch (const std::exception& exception) {
        return exception.what();
    } catch (...) {
        return "unknown exception";
    }
}

// The same for a call of its listeners, whose exceptions concern nobody else.
template <class Call>
void CallOut(const Call& call) {
    if (const auto thrown = CatchFrom(call)) {
        Debug::Trace(TraceLevel::Error, "A listener threw: %s\n", *thrown);
    }
}

}
