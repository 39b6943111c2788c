#pragma once

#include "core/statistics/CountLog.h"
#include "core/statistics/TimeLog.h"

namespace morvik::tilano::stats {

extern PerformanceTimeLog& Device_Present;
// Whoever issues a GL draw call counts it; a batch counts in both.
extern CountLog& Graphics_DrawCalls;
extern CountLog& Batch_DrawCalls;

}
