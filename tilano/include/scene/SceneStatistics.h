#pragma once

#include "core/statistics/CountLog.h"
#include "core/statistics/TimeLog.h"

namespace morvik::tilano::stats {

// How many are alive.
extern CountLog& Count_Node;
extern CountLog& Count_Timeline;

// Has its column in the logs, though nothing is measured into it.
extern PerformanceTimeLog& Time_Timeline_Traversal;

}
