/*
 * Sets up the program-wide logs for present time and draw calls; the counters made with new
 * outlive static destruction.
 */
#include "graphics/GraphicsStatistics.h"

namespace morvik::tilano::stats {

PerformanceTimeLog& Device_Present = PerformanceTimeLog::NewPerFrame(u"GL Device Present");
CountLog& Graphics_DrawCalls = *new CountLog(StatCategory::Written, u"Graphics Draw Calls", StatRange::PerFrame);
CountLog& Batch_DrawCalls = *new CountLog(StatCategory::Written, u"Batch Draw Calls", StatRange::Running);

}
