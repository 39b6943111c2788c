#pragma once

#include "core/diagnostics/MemoryTracer.h"
#include "view/input/TouchHandler.h"

namespace morvik::fx {

// One finger, from where it comes down until it lifts, as controls see it. Under the host lock.
// Locations are in pixels of the viewport, times on Timer::PerformanceClock.
class Stroke : public Referenced, public tilano::ITraceable {
public:
    static constexpr int kNoTimer = -1;

    virtual Vector2 GetLocation() const = 0;
    virtual Vector2 GetInitialLocation() const = 0;
    virtual int GetInitialTimeMs() const = 0;
    // Of the last event or frame.
    virtual int GetTimeMs() const = 0;

    // The handler will hear a Timer event with the index returned, unless the stroke ends first. kNoTimer for a
    // duration below 1, and for a handler that has no part in the stroke.
    virtual int SetTimer(const TouchHandler& handler, int durationMs) = 0;
    virtual void ClearTimer(const TouchHandler& handler, int index) = 0;

    // Where on the handler's node the stroke began; (-1, -1) for a handler that has no part in it.
    virtual Vector2 GetHitpoint(const TouchHandler& handler) const = 0;

    // Strokes are too short-lived to be reported.
    void Emit(tilano::MemoryTracer* /*tracer*/) override {}
};

}
