#pragma once

#include "core/statistics/Warnings.h"

namespace morvik::fx {

namespace stats {

// A pass of the frame loop, whether it draws or not.
extern TimeLog& FxHost_Frame;
// A pass that draws.
extern TimeLog& FxHost_FrameRendered;
extern TimeLog& FxHost_FrameToFrameRendered;
extern TimeLog& FxHost_Update;
extern TimeLog& FxHost_Render;
extern TimeLog& FxHost_PendingRender;
extern TimeLog& FxHost_Dispatch;
extern TimeLog& FxHost_Process;
extern TimeLog& FxHost_RenderThreadWaits;
// How long the Java UI thread, and no other, waits for the render thread.
extern TimeLog& FxHost_ExternalAppWaits;
// How long the render thread spends in the application's callbacks.
extern TimeLog& FxHost_ExternalAppCallbacks;

}

// Checked at the end of every frame.
extern const Warning& Warning_RenderThreadWaits;
extern const Warning& Warning_JavaAppWaits;
extern const Warning& Warning_JavaCallbacks;

// For a list view to trigger. Those of a range take the value, the least and the most.
extern const StatlessWarning& Warning_ListViewVirtualizationOff;
extern const StatlessWarning& Warning_ListViewVirtualizationRange;
extern const StatlessWarning& Warning_ListViewRecyclingOff;
extern const StatlessWarning& Warning_ListViewRecyclingRange;

}
