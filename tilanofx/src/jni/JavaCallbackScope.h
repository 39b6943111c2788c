#pragma once

#include "core/statistics/TimeLog.h"
#include "jni/ExceptionHandler.h"

namespace morvik::fx {

// Stands around a call into the application's Java code. What that throws is traced and goes no further, and the time
// it takes from the render thread is measured.
class [[nodiscard]] JavaCallbackScope {
public:
    JavaCallbackScope();

private:
    TimeLog::ConditionalScope m_timing;
    jni::AssertExceptionHandler m_handler;
};

}
