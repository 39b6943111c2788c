/*
 * Creates the two per-frame time logs for realtime clipping during static initialisation.
 */
#include "drawables/ClippingStatistics.h"

namespace morvik::tilano::stats {

PerformanceTimeLog& Clipping_Plane = PerformanceTimeLog::NewPerFrame(u"Realtime Clipping: Plane");
PerformanceTimeLog& Clipping_Test = PerformanceTimeLog::NewPerFrame(u"Realtime Clipping: Test");

}
