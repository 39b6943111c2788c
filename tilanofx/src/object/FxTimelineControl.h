#pragma once

#include "core/containers/HashedMap.h"
#include "core/threads/Event.h"
#include "host/messages/MessageSource.h"
#include "object/FxNodeControl.h"
#include "object/PendingSnapshot.h"
#include "object/PlayRequest.h"
#include "scene/timeline/Timeline.h"

#include <optional>

namespace morvik::fx {

class FxControlsAnimation;
class FxTimelineAnimation;

// A control whose node is a timeline. The timeline stands still until the control is asked to play a marker or a
// range of frames; the control then watches for the end of that range and tells its listeners. It also freezes the
// timeline and takes pictures of it.
//
// Any thread may call it, except for the last group. Requests return at once and run on the render thread in the
// order they were made; queries wait for them.
class FxTimelineControl : public FxType<FxTimelineControl, FxNodeControl> {
public:
    using Mode = tilano::PlaybackMode::Enum;
    using Easing = tilano::Interpolate::Function;

    static constexpr TypeIdentity kIdentity{typeids::kFxTimelineControl, u"morvik::fx::FxTimelineControl"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxTimelineControl"> s_javaWrapperClass{};

    static constexpr RealFloat CurrentFrame = PlayRequest::kCurrentFrame;
    // As a start or an end of PlayRange: the percentage that was last played from, set or asked for.
    static constexpr RealFloat kCurrentPercentage = -1;

    static Ref<FxTimelineControl> CreateInstance(FxObject* parent);
    ~FxTimelineControl() override;

    // ---- Playing (FxTimelineControlPlayback.cpp)
    //
    // Each of the plays first stops the request that is playing. An end before the start plays backwards, whatever
    // the sign of the speed. With `notify` there is a message at every end of the range, or when it is stopped.

    bool PlayWithName(const String& name, RealFloat start, RealFloat end, Mode mode, RealFloat speed, bool notify,
                      RealFloat frameDelay, Easing function);
    bool PlayFrames(RealFloat start, RealFloat end, Mode mode, RealFloat speed, bool notify, RealFloat frameDelay,
                    Easing function);
    // A negative speed plays the marker backwards.
    bool PlayMarker(const tilano::Marker& marker, Mode mode, RealFloat speed, bool notify, RealFloat frameDelay,
                    Easing function);
    // False, and what is playing goes on, when there is no such marker.
    bool PlayMarker(const String& name, Mode mode, RealFloat speed, bool notify, RealFloat frameDelay, Easing function);
    // Plays a part of a marker, where 0 is its first frame and 1 its last.
    void PlayRange(const String& name, RealFloat from, RealFloat to, RealFloat speed, bool notify,
                   RealFloat delaySeconds, tilano::AnimationPlayMode::Enum mode, Easing function);

    void Stop();
    void StopDescendants() override;
    // Goes on with the last request from where the timeline stands. False while it is playing. Waits.
    bool Continue();
    // Stops what is playing, and has Continue go on with what was last played over that marker, from where that was
    // left. Nothing changes for the marker of the last request. False for one that was never played: Continue then
    // plays it once, from where the timeline stands. Render thread.
    bool TakeUp(const String& markerName);
    // Whether the timeline stands in that marker, or was last played or put beyond its ends. What is shown does not
    // tell: easing may swing past them. Render thread.
    bool IsOnItsWayOver(const String& markerName) const;
    // Does not wait, and so knows nothing of the requests that have not run yet.
    bool IsPlaying() const { return m_playingEvent.Wait(0); }

    // Takes the easing away, but does not stop.
    void SetFrame(RealFloat frame);
    RealFloat GetFrame() const;
    // Sets the frame and stops, also in the middle of a delay.
    void StopAtFrame(RealFloat frame);
    // Of the whole timeline, from 0 to 1. Setting also stops.
    void SetPlaybackPercentage(RealFloat percentage);
    RealFloat GetPlaybackPercentage();

    // The name that the messages of the present request carry.
    void SetMarkerName(const String& name);
    // True stops the timeline and gives it its own clock; false has it follow its parent's.
    void SetAsync(bool async);

    RealFloat GetPlaybackSpeed() const;
    // The timeline's own, which requests leave alone.
    Mode GetPlaybackMode() const;
    // The timeline's Dimensions.
    SizeF GetSize() const override;

    // Raised on the render thread, never in the middle of an update: a listener may change or destroy the scene.
    IMessageSource<FxPlaybackInfo>& GetPlaybackCompleteSource() { return m_playbackCompleteSource; }

    // ---- Markers (FxTimelineControlMarkers.cpp)
    //
    // Names are compared caselessly. Only the first look-up after a timeline was bound waits for the render thread.

    std::optional<tilano::Marker> GetMarker(const String& name) const;
    bool ContainsMarker(const String& name) const { return GetMarker(name).has_value(); }
    // In seconds; 0 when there is no such marker. Waits.
    RealFloat GetDuration(const String& name) const;

    // ---- Animations (FxTimelineControlAnimations.cpp). Both wait.

    // The same one for the same spelling, until the scene is unloaded; null when there is no such marker.
    Ref<FxTimelineAnimation> GetTimelineAnimationByMarkerName(const String& name);
    // Jumps to the marker. The animation has the child controls glide to where that puts them, in so many seconds.
    Ref<FxControlsAnimation> CreateControlAnimation(RealFloat duration, const String& markerName);

    // ---- Freezing and snapshots (FxTimelineControlPictures.cpp)

    // Shows a picture of the timeline, at that scale, in its place, and keeps touches from it. These three are
    // queued even on the render thread.
    void Freeze(RealFloat scale);
    void Thaw(bool keepResources);
    // Takes the picture again.
    void PulseFreeze();
    // Until the picture of the last Freeze or PulseFreeze has been taken. Not on the render thread.
    bool WaitForFreeze(uint32_t milliseconds);
    bool IsFrozen() const;
    void ReleaseFreezeResources();
    // A still timeline does not update its children.
    void SetStill(bool still);

    // A picture of the next frame, with all that was asked for before; an empty rectangle means the whole timeline.
    // Whoever asks while one is pending gets that one. The answer is null when it could not be taken, or the control
    // was unloaded before. The first waits for its turn, though not for the picture.
    Ref<PendingSnapshot::TextureFuture> GetSnapshot(const RectangleI& rectangle, RealFloat scale);
    // The callback runs on the render thread.
    void GetSnapshot(PendingSnapshot::SnapshotCallbackHolder callback, const RectangleI& rectangle, RealFloat scale);

    // While it is set, the controls below are not processed.
    void SuppressProcess(bool suppress);

    // ---- Under the host lock

    // Stops the timeline and takes over its clock.
    void SetTimeline(const Ref<tilano::Timeline>& timeline);
    Ref<tilano::Timeline> GetTimeline() const { return tilano::tilano_cast<tilano::Timeline>(GetNode()); }

    void PostLoad() override;
    // Also drops its listeners, its animations, and the requests that have not run.
    void OnUnload() override;
    void OnPauseRendering() override;
    void OnResumeRendering() override;
    // Also saves the frame, and whether the timeline is frozen.
    void SaveStateForReset() override;
    // Also drops every listener for the end of playback.
    void Reset() override;
    // Reaches the controls below only in frames that updated their nodes.
    void Process(tilano::GraphicsDevice* device) override;
    void Emit(tilano::MemoryTracer* tracer) override;

    // For native observers. The first is raised with the request as it was made, the others with the frame.
    // m_onSetFrame is raised on the thread that calls SetFrame, the others on the render thread.
    event<void(const PlayRequest&)> m_onPlay;
    event<void(RealFloat)> m_onSetFrame;
    event<void(RealFloat)> m_onContinue;

protected:
    explicit FxTimelineControl(FxObject* parent = nullptr);

    // Whether it goes straight to its end when the timeline is not rendered.
    virtual bool IsSkippedUnseen(const PlayRequest& /*request*/) const { return false; }

private:
    // Sits on the timeline, so that the request decides where playing ends and not the timeline's own range.
    class EventListenerController final : public tilano::TimelineController {
    public:
        explicit EventListenerController(FxTimelineControl* control) : m_control(control) {}

        void UpdateTimeline(tilano::Timeline* timeline, RealFloat dt, RealFloat start, RealFloat end,
                            RealFloat frame) override;
        void ForgetControl() { m_control = nullptr; }
        void Emit(tilano::MemoryTracer* tracer) override;

    private:
        FxTimelineControl* m_control;
    };

    // Runs `work` on the render thread, in order with the other requests, if there is a timeline then.
    template <class Work>
    void Request(Work work);
    // The same for a query, which answers `fallback` without a timeline.
    template <class Result, class Query>
    Result Ask(Result fallback, Query query) const;

    void AttachController();
    void DetachController();

    bool Play(const PlayRequest& request);
    void PlayWithNameInternal(tilano::Timeline& timeline, const PlayRequest& asked);
    void SetAside(const tilano::Timeline& timeline);
    void Run(tilano::Timeline& timeline);
    void Stop_RenderThread();
    void OnFrameReached(tilano::Timeline& timeline, RealFloat dt, RealFloat frame);
    void WaitForNextPass(tilano::Timeline& timeline) const;
    void Notify(const tilano::Timeline& timeline, tilano::PlaybackResult::Enum result);
    void PlaybackCompleteSourceHelper(const FxPlaybackInfo& info);
    void TellOfEnds_RenderThread();
    bool IsInViewThatDoesNotRender() const;
    static void SetAsync_HostLocked(tilano::Timeline& timeline, bool async);

    void PopulateMarkerCache() const;
    void DeleteMarkerCache();

    void ExpectFreezeFrame();
    void RequestLater(function<void()> work);
    void FreezeInner(RealFloat scale);
    void ThawInner(bool keepResources);
    void PulseFreezeInner();
    void RestoreFreezing();
    Ref<PendingSnapshot> GetPendingSnapshot_HostLocked();
    void CancelSnapshot();

    struct Playback {
        PlayRequest request;
        tilano::Timeline::Progress progress;
    };

    // Playing
    const Ref<EventListenerController> m_controller;
    PlayRequest m_request;                   // the one that plays, or played last
    HashedMap<String, Playback> m_setAside;  // by the marker: those that others have followed
    ManualResetEvent m_playingEvent;
    bool m_pausedWhilePlaying = false;
    std::optional<RealFloat> m_stoppedAt;  // the frame in a marker to which StopAtFrame last went
    RealFloat m_playbackPercentage = 0;
    MessageSource<FxPlaybackInfo> m_playbackCompleteSource;
    List<FxPlaybackInfo> m_untoldEnds;  // found during an update, oldest first

    // A copy of the timeline's markers that any thread may read; nothing until it is filled.
    mutable Mutex m_markerMutex;
    mutable std::optional<List<tilano::Marker>> m_markerCache;

    HashedMap<String, Ref<FxTimelineAnimation>> m_timelineAnimations;  // by the name that was asked for

    ManualResetEvent m_freezeEnqueuedEvent;  // the last Freeze or PulseFreeze has run
    Ref<PendingSnapshot> m_snapshot;

    RealFloat m_savedFrame = 0;
    bool m_savedFrozen = false;
    bool m_suppressProcess = false;
};

template <class Work>
void FxTimelineControl::Request(Work work) {
    Post(Rule::Timeline, Ref(this), [this, work = std::move(work)] {
        if (const Ref<tilano::Timeline> timeline = GetTimeline()) {
            work(*timeline);
        }
    });
}

template <class Result, class Query>
Result FxTimelineControl::Ask(Result fallback, Query query) const {
    return CallAndWait(Rule::Timeline, [&]() -> Result {
        const Ref<tilano::Timeline> timeline = GetTimeline();
        return timeline ? query(*timeline) : fallback;
    });
}

}
