#include "drawables/ClippingStatistics.h"

namespace morvik::tilano::stats {

PerformanceTimeLog& Clipping_Plane =
    *new PerformanceTimeLog(StatCategory::Written, u"Realtime Clipping: Plane", StatRange::PerFrame);
PerformanceTimeLog& Clipping_Test =
    *new PerformanceTimeLog(StatCategory::Written, u"Realtime Clipping: Test", StatRange::PerFrame);

}
