/*
 * Creates the time logs of the frame loop and the warnings that watch them. The definitions run
 * from top to bottom during static initialization, so the logs must stay above the warnings that
 * take them. What is allocated here with new is never deleted, so the references stay valid while
 * other statics are destroyed.
 */
#include "host/HostStatistics.h"

#include "core/statistics/Statistics.h"

namespace morvik::fx {

namespace stats {

TimeLog& FxHost_Frame = PerformanceTimeLog::NewPerFrame(u"Morvik Host Frame time");
// This log belongs to Statistics and is only given a second name here, so whatever is timed
// through it lands in the shared rendering time.
TimeLog& FxHost_FrameRendered = Statistics::Instance().RenderingFrameTime();
TimeLog& FxHost_FrameToFrameRendered = PerformanceTimeLog::NewPerFrame(u"Morvik Host Frame-to-Frame time (rendering)");
TimeLog& FxHost_Update = PerformanceTimeLog::NewPerFrame(u"Morvik Host Update pass");
TimeLog& FxHost_Render = PerformanceTimeLog::NewPerFrame(u"Morvik Host Render pass");
TimeLog& FxHost_PendingRender = PerformanceTimeLog::NewPerFrame(u"Morvik Host Pending Render pass");
TimeLog& FxHost_Dispatch = PerformanceTimeLog::NewPerFrame(u"Morvik Host Dispatch pass");
TimeLog& FxHost_Process = PerformanceTimeLog::NewPerFrame(u"Morvik Host Processing pass");
TimeLog& FxHost_RenderThreadWaits = PerformanceTimeLog::NewPerFrame(u"Render Thread Waiting on Host Lock");
TimeLog& FxHost_ExternalAppWaits = PerformanceTimeLog::NewPerFrame(u"External App Waits Time");
TimeLog& FxHost_ExternalAppCallbacks = PerformanceTimeLog::NewPerFrame(u"External App Callback Time");

}

const Warning& Warning_RenderThreadWaits = *new MaxTotalTimeWarning(
    stats::FxHost_RenderThreadWaits, 1001, u"Render thread waiting too long on host lock", 0.005);
// WaitFor feeds this log on the Java UI thread alone, so long waits of other threads don't count
// towards the limit.
const Warning& Warning_JavaAppWaits = *new MaxTotalTimeWarning(
    stats::FxHost_ExternalAppWaits, 1002, u"Java application waiting too long on synchronous operations", 0.03);
const Warning& Warning_JavaCallbacks = *new MaxTotalTimeWarning(
    stats::FxHost_ExternalAppCallbacks, 1003, u"Java application spent too much time in synchronous callbacks", 0.006);

const StatlessWarning& Warning_ListViewVirtualizationOff =
    *new StatlessWarning(2110, u"ListView Virtualization is not enabled!");
// The arguments fill the text in order: 3, 5 and 10 give "Value 3 is outside of the recommended
// range 5 - 10".
const StatlessWarning& Warning_ListViewVirtualizationRange =
    *new StatlessWarning(2111, u"ListView Virtualization Value %u is outside of the recommended range %u - %u");
const StatlessWarning& Warning_ListViewRecyclingOff = *new StatlessWarning(2115, u"ListView Recycling is not enabled!");
const StatlessWarning& Warning_ListViewRecyclingRange =
    *new StatlessWarning(2116, u"ListView Recycling Value %u is outside of the recommended range %u - %u");

}
