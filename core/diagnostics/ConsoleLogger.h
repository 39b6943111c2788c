#pragma once

#include "core/diagnostics/TraceLogger.h"

#include <cstdio>

namespace morvik {

// Writes the traces to standard output as they are.
class ConsoleLogger final : public TraceLogger {
public:
    ConsoleLogger() { Subscribe(); }
    ~ConsoleLogger() override { Unsubscribe(); }

private:
    bool LogContent(TraceLevel::Enum /*level*/, const char* text) override {
        std::fputs(text, stdout);
        return true;
    }
};

}
