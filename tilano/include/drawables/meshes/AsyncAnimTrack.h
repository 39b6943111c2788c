#pragma once

#include "drawables/meshes/AnimTrack.h"
#include "scene/AnimationPlayState.h"

namespace morvik::tilano {

// A track with a clock of its own, which an application plays by name.
class AsyncAnimTrack final : public AnimTrack {
public:
    AsyncAnimTrack();
    // The copy stands still where a loaded track does, and has no subscribers.
    AsyncAnimTrack(const AsyncAnimTrack& other);

    // An end was reached, and playing goes on or has stopped.
    event<void()> OnLooped;
    event<void()> OnEnd;

    void SetName(const String& name) { m_name = name; }
    const String& GetName() const { return m_name; }

    // Whether loading switches it on, and where it then stands.
    void SetEnabledByDefault(bool enabled) { m_enabledByDefault = enabled; }
    bool IsEnabledByDefault() const { return m_enabledByDefault; }
    void SetDefaultPlaybackPercentage(RealFloat percentage) { m_defaultPercentage = percentage; }
    RealFloat GetDefaultPlaybackPercent() const { return m_defaultPercentage; }

    void SetAnimation(const Ref<SkeletalAnimation>& animation) override;
    // In seconds; 0 for an animation without a frame rate.
    RealFloat GetDuration() const { return m_duration; }

    // Switches it on, after `delay` seconds, and plays as AnimationPlayState does.
    // A repeating mode that could not move only jumps to `start`.
    void PlayRange(RealFloat start, RealFloat end, AnimationPlayMode::Enum mode, RealFloat speed,
                   Interpolate::EasingFunction easing = nullptr, RealFloat delay = 0);
    // Switches it on, standing still there.
    void SetPlaybackPercentage(RealFloat percentage);
    // Stands still at once, while the weight eases out.
    void Stop();
    // These two keep its weight. Each tells whether it has changed anything.
    bool Pause() { return m_playState->Pause(); }
    bool Proceed() { return m_playState->Proceed(); }

    RealFloat GetPlaybackPercentage() const override { return m_playState->GetPercentage(); }
    bool IsPlaying() const { return m_playState->IsPlaying(); }
    AnimationPlayMode::Enum GetPlaybackMode() const { return m_playState->GetPlaybackMode(); }
    RealFloat GetPlaybackSpeed() const { return m_playState->GetPlaybackSpeed(); }

    void Update(RealFloat dt, RealFloat time) override;

    bool Save(Serializer& out) override;
    // A track whose animation is missing loads without one.
    bool Load(Deserializer& in) override;
    void Emit(MemoryTracer* tracer) override;

private:
    void ConnectPlayState();
    void PlayStateLooped() { OnLooped(); }
    void PlayStateEnd() { OnEnd(); }
    void PlayStateDelayEnd() { SetActive(true); }
    void OnEaseOut() override;

    String m_name;
    const Ref<AnimationPlayState> m_playState = MakeRef<AnimationPlayState>();  // never shared: it ends with the track
    RealFloat m_duration = 0;
    bool m_enabledByDefault = false;
    RealFloat m_defaultPercentage = 0;
};

}
