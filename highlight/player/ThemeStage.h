#pragma once

#include "controls/FxSceneContainer.h"
#include "highlight/generator/FramesToMsConverter.h"
#include "highlight/script/Script.h"
#include "media/IMediaEncoder.h"
#include "media/Media.h"

namespace morvik::zarvo {

// All of a film that is not a segment or a transition: the theme's root scene, whose timeline is the film's clock, its
// moving layers, the music, and the end plate around them. They are in a view for as long as the stage lives.
//
// Each Process call puts its part where the event has it at the present time, whether that was reached by playing or
// by a seek. On the render thread, after the frame's update.
class ThemeStage {
public:
    using Container = fx::controls::FxSceneContainer;

    // Stopped at time 0. Null, with a trace, when the script's theme cannot be played.
    static std::unique_ptr<ThemeStage> Create(const Script& script, fx::FxView& view);
    ~ThemeStage();

    const Ref<fx::FxScene>& GetRootScene() const { return m_rootScene; }
    const Ref<Container>& GetRootContainer() const { return m_rootContainer; }
    const Ref<tilano::Media>& GetMusic() const { return m_music; }

    // ---- The clock

    RealFloat FramesPerSecond() const { return m_rootTimeline->FramesPerSecond.Value(); }
    const FramesToMsConverter& GetConverter() const { return m_converter; }
    RealFloat GetFrame() const { return m_rootTimeline->GetFrame(); }
    uint32_t GetTimeMs() const { return m_converter.convertFrameToMs(GetFrame()); }
    uint32_t GetNextFrameMs() const { return m_converter.convertFrameToMs(GetFrame() + 1); }
    RealFloat FramesSince(uint32_t timeMs) const { return GetFrame() - m_converter.snapMsToFrame(timeMs); }

    void Play();
    // From then until Rewind, also while the view's time is stopped.
    bool IsPlaying() const { return m_rootTimeline->IsPlaying(); }
    void SetTime(uint32_t timeMs);
    // Stops everything, and goes back to time 0. The film shows nothing until it is played, or its time set.
    void Rewind();
    // After that: what the end plate shows last, if this event of the script's is one.
    void ShowEndOf(const BrandingEvent& event);

    // ---- Events

    // This one may also start within the present frame, or with the next.
    void ProcessAudioEvent(const AudioEvent& due, bool seeking, bool muted, const Ref<tilano::IMediaEncoder>& encoder);
    void ProcessBrandingEvent(const BrandingEvent& event);
    void ProcessGlobalMotionEvent(const GlobalMotionEvent& event);

private:
    // The same stretch of a track again and again.
    struct Music : AudioEvent {
        bool GoesOnWith(const AudioEvent& next) const;

        uint32_t roundMs = 0;
    };

    ThemeStage(const Script& script, const Ref<fx::FxScene>& rootScene, const Ref<Container>& rootContainer);

    void TakeEndPlate(const Ref<fx::FxScene>& scene);
    void TakeMotionLayer(int32_t markerIndex);
    void ShowIn(fx::FxView& view);

    void SpinUpLoopingRootTimelines();
    void RewindEndPlate();
    Music JoinRounds(const AudioEvent& due) const;
    void PopulateMusic(const Music& event, bool muted, const Ref<tilano::IMediaEncoder>& encoder);
    RealFloat FindFirstFrameOfMusic(const AudioEvent& event) const;
    void NukeAnyAttachedMusic();

    const std::vector<AudioEvent> m_audioEvents;
    const Ref<fx::FxScene> m_rootScene;
    const Ref<tilano::Timeline> m_rootTimeline;
    const Ref<Container> m_rootContainer;
    const FramesToMsConverter m_converter;

    // Both or neither.
    Ref<fx::FxScene> m_endPlateScene;
    Ref<Container> m_endPlateContainer;

    Ref<tilano::Timeline> m_motionTimeline;  // may be null
    RealFloat m_motionStartFrame = 0;
    Ref<tilano::Media> m_music;
    Ref<tilano::Media> m_endingMusic;  // the round before, which ended within a frame
};

}
