#pragma once

#include "core/diagnostics/MemoryTracer.h"
#include "core/math/RealFloat.h"
#include "core/memory/Referenced.h"

namespace morvik::tilano {

class Timeline;

// Decides, in the place of a timeline's PlaybackMode, where its playing ends and what happens then.
class TimelineController : public Referenced, public ITraceable {
public:
    // Called whenever the timeline has advanced by `dt` seconds to `frame`; `start` and `end` are its own range.
    // Timeline::UpdateTimeline does the usual thing for any range.
    virtual void UpdateTimeline(Timeline* timeline, RealFloat dt, RealFloat start, RealFloat end, RealFloat frame) = 0;

    // The timeline is being destroyed.
    virtual void Disconnect() {}

    void Emit(MemoryTracer*) override {}
};

}
