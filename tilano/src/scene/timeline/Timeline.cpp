/*
 * Runs a timeline's clock and its own part of each update. Update either derives the frame from
 * the time it is given, or has RunClock advance it by the elapsed time and leave the ends to the
 * controller or the playback mode. Both ways lead to MoveTo, which keeps the raw frame and its
 * eased counterpart in step. The frame must be settled before the children are updated, because it
 * is the time that they are given.
 */
#include "scene/timeline/Timeline.h"

#include "scene/Dirty.h"
#include "scene/PlaybackRange.h"
#include "scene/SceneStatistics.h"
#include "scene/timeline/AnimationNode.h"
#include "scene/timeline/TimelineDeformer.h"

#include "graphics/Framebuffer.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

// A timeline's life and its clock. The units beside this one have its children, drawing, freezing and files.
namespace morvik::tilano {

Timeline::Timeline() {
    RegisterProperties();
    stats::Count_Timeline.Increment();
}

Timeline::~Timeline() {
    stats::Count_Timeline.Decrement();
    if (m_controller) {
        // Others may hold the controller for longer, so it is disconnected while this timeline
        // still exists.
        m_controller->Disconnect();
    }
}

void Timeline::RegisterProperties() {
    m_properties.Register("TimelineInFrame", &TimelineInFrame);
    m_properties.Register("TimelineDuration", &TimelineDuration);
    m_properties.Register("PlaybackSpeed", &PlaybackSpeed);
    m_properties.Register("PlaybackMode", &PlaybackMode);
    m_properties.Register("FramesPerSecond", &FramesPerSecond);
    m_properties.Register("PlaybackState", &PlaybackState);
    m_properties.Register("Synchronous", &Synchronous);
    m_properties.Register("Dimensions", &Dimensions);
    m_properties.Register("Markers", &Markers);
    m_properties.Register("DepthTest", &DepthTest);
    m_properties.Register("DepthSort", &DepthSort);
    m_properties.Register("DepthSortLevel", &DepthSortLevel);
    m_properties.Register("Frozen", &Frozen);
    m_properties.Register("Deformable", &Deformable);
}

void Timeline::CopyFrom(const Timeline& other) {
    TransformNode::CopyFrom(other);
    m_freezeScale = other.m_freezeScale;
    // UpdateChildren compares with this and the last opacity to notice that a timeline has just
    // been hidden, so a copy starts with the same past.
    m_wasVisible = other.m_wasVisible;
    m_lastOpacity = other.m_lastOpacity;
}

Vector3 Timeline::GetBaseSize() const {
    return ScaledSize(Dimensions.Value());
}

void Timeline::Emit(MemoryTracer* tracer) {
    TransformNode::Emit(tracer);
    tracer->EmitTag(u"Timeline");
    tracer->EmitListAllocation(m_lights);
    tracer->EmitListAllocation(m_updateEntries);
    tracer->EmitObject(m_freezeFramebuffer);
}

// ---- The clock

void Timeline::Play() {
    PlaybackState = PlaybackState::Playing;
    Dirty::SetDirty();
}

void Timeline::Stop() {
    PlaybackState = PlaybackState::Stopped;
}

void Timeline::Reset() {
    Stop();
    SetFrame(0);
    TransformNode::Reset();
}

void Timeline::SetFrame(RealFloat frame) {
    // Counts jumps. The steps of ordinary playing and a new time map go straight to MoveTo and
    // leave the count alone.
    ++m_leaps;
    MoveTo(frame);
}

void Timeline::MoveTo(RealFloat frame) {
    if (frame != m_rawFrame) {
        Dirty::SetDirty();
    }
    m_rawFrame = frame;
    m_mappedFrame = Interpolate::EaseBetween(frame, m_timeMap.start, m_timeMap.length,
                                             Interpolate::GetFunction(m_timeMap.function));
}

void Timeline::SetTimeMapFunction(Interpolate::Function function, RealFloat start, RealFloat length) {
    if (const TimeMap map{function, start, length}; map != m_timeMap) {
        m_timeMap = map;
        MoveTo(m_rawFrame);
    }
}

void Timeline::SetProgress(const Progress& progress) {
    PlaybackSpeed = progress.speed;
    m_frameDelay = progress.frameDelay;
    // SetFrame maps the frame through this, so it must be in place first.
    m_timeMap = progress.timeMap;
    SetFrame(progress.frame);
}

void Timeline::RunClock(RealFloat dt, RealFloat start, RealFloat end) {
    // The first call only puts the clock at its starting frame; the elapsed time is not played.
    if (m_rawFrame == kNotStarted) {
        SetFrame(TimelineInFrame.Value());
        return;
    }
    if (!IsPlaying() || !(dt > 0)) {
        return;
    }
    const RealFloat frames = dt * FramesPerSecond.Value();
    if (m_frameDelay > 0) {
        Dirty::SetDirty();  // the frame that ends the delay may not move yet
    }
    if (m_frameDelay > frames) {
        m_frameDelay -= frames;
        return;
    }
    // Only what is left after the delay is played: 3 elapsed frames with a delay of 2 move it by 1
    // at a speed of 1.
    MoveTo(m_rawFrame + (frames - m_frameDelay) * PlaybackSpeed.Value());
    m_frameDelay = 0;
    ProcessPlaybackMode(dt, start, end);
}

void Timeline::ProcessPlaybackMode(RealFloat dt, RealFloat start, RealFloat end) {
    if (const Ref<TimelineController> controller = m_controller) {  // it may take itself off
        controller->UpdateTimeline(this, dt, start, end, m_rawFrame);
    } else {
        UpdateTimeline(PlaybackMode.Value(), dt, start, end, m_rawFrame);
    }
}

bool Timeline::UpdateTimeline(PlaybackMode::Enum mode, RealFloat /*dt*/, RealFloat start, RealFloat end,
                              RealFloat frame) {
    const std::optional<PlaybackStep> step = StepAtEnd(mode, start, end, frame, PlaybackSpeed.Value());
    if (!step) {
        return false;
    }
    Debug::Trace(TraceLevel::Debug, "[TimelineStatus] At end, timeline=%p, mode=%d\n", this, mode);
    SetFrame(step->position);
    if (step->reverses) {
        // The step was worked out with the old direction, so the speed is turned round only after
        // that.
        PlaybackSpeed = -PlaybackSpeed.Value();
    }
    if (step->stops) {
        Stop();
    }
    return true;
}

// ---- Updating

bool Timeline::InDuration(RealFloat frame) const {
    // The end is excluded: an InFrame of 10 and a duration of 20 take in 10 and 29.5, but not 30.
    const bool inWindow = InFrame.Value() <= frame && frame < InFrame.Value() + TimelineDuration.Value();
    return Duration.Value() == kUnset || inWindow || !Synchronous.Value();
}

void Timeline::Update(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    if (!StartUpdate(device, dt, time)) {
        return;
    }
    if (!synchronous || !Synchronous.Value()) {
        RunClock(dt, 0, Duration.Value());
    } else if (InFrame.Value() != kUnset) {
        // At time 50, an InFrame of 40 and a TimelineInFrame of 5 give frame 15. Going through
        // SetFrame, each such update counts as a leap.
        SetFrame(time - InFrame.Value() + TimelineInFrame.Value());
    }

    const RealFloat localTime = ToLocalTime(time);
    UpdateProperties(dt, localTime);
    InternalUpdate(device, dt, localTime, synchronous);
    UpdateFreezing(device);
    UpdateChildren(device, dt, GetFrame(), synchronous);
}

void Timeline::UpdateSynchronous(GraphicsDevice& device, RealFloat dt) {
    // UpdateProperties turns this on again, so it stays off for a disabled timeline.
    m_renderEnabled = false;
    if (!Enabled.Value()) {
        return;
    }
    // The range ends on the last frame itself: a start of 0 and a duration of 30 give 0 to 29.
    RunClock(dt, TimelineInFrame.Value(), TimelineInFrame.Value() + TimelineDuration.Value() - 1);
    UpdateProperties(dt, GetFrame());
    InternalUpdate(device, dt, GetFrame(), true);
    UpdateChildren(device, dt, GetFrame(), true);
}

void Timeline::StandInPlaceOf(const Timeline& other) {
    // With these, a timeline that has not been updated yet can be sampled as if it stood where the
    // other one does.
    m_worldMatrix = other.m_worldMatrix;
    m_effectiveOpacity = other.m_effectiveOpacity;
    m_childrenMatrix = other.m_childrenMatrix;
}

const Timeline& Timeline::GetCarrier() const {
    // Animation nodes may be nested, so this goes down to the innermost one, which holds the real
    // children. Without one, the timeline carries them itself.
    const AnimationNode* glide = AnimationNode::FindBelow(*this);
    return glide ? glide->GetCarrier() : *this;
}

void Timeline::UpdateProperties(RealFloat dt, RealFloat time) {
    Opacity.Update(dt, time);
    m_properties.Update(dt, time);
    m_renderEnabled = true;
}

}
