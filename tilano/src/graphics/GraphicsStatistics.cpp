#include "graphics/GraphicsStatistics.h"

namespace morvik::tilano::stats {

PerformanceTimeLog& Device_Present =
    *new PerformanceTimeLog(StatCategory::Written, u"GL Device Present", StatRange::PerFrame);
CountLog& Graphics_DrawCalls = *new CountLog(StatCategory::Written, u"Graphics Draw Calls", StatRange::PerFrame);
CountLog& Batch_DrawCalls = *new CountLog(StatCategory::Written, u"Batch Draw Calls", StatRange::Running);

}
