#pragma once

#include "core/statistics/TimeLog.h"

namespace morvik::tilano::stats {

extern PerformanceTimeLog& Clipping_Plane;  // cutting a polygon along one edge of a mask
extern PerformanceTimeLog& Clipping_Test;   // finding out whether a mask can cut at all

}
