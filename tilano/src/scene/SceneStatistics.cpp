/*
 * Defines the scene's counters and its per-frame timer; the counters are not deleted here, so they
 * outlast static destruction.
 */
#include "scene/SceneStatistics.h"

namespace morvik::tilano::stats {

CountLog& Count_Node = *new CountLog(StatCategory::Written, u"Node Count", StatRange::Running);
CountLog& Count_Timeline = *new CountLog(StatCategory::Written, u"Timeline Number", StatRange::Running);
PerformanceTimeLog& Time_Timeline_Traversal = PerformanceTimeLog::NewPerFrame(u"Timeline Traversal");

}
