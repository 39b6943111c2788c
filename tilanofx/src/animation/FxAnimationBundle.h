#pragma once

#include "animation/BundlePlacement.h"
#include "animation/IFxAnimation.h"

namespace morvik::fx {

// Plays several animations as one. It has no clock of its own: its duration, its percentage and the messages of a play
// are those of its longest member. Pause, Proceed, Stop and Reset add a message of its own. Play waits.
// A member leaves it when its scene ends, and the last one ends the bundle.
class FxAnimationBundle : public FxType<FxAnimationBundle, IFxAnimation> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxAnimationBundle, u"morvik::fx::FxAnimationBundle"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxAnimationBundle"> s_javaWrapperClass{};

    // Of a bundle without members.
    static constexpr RealFloat kNoDuration = -1;

    static Ref<FxAnimationBundle> CreateAnimationBundle();

    // Refuses null, bundles, and an animation that drives a node which a member drives already.
    void AddAnimation(const Ref<IFxAnimation>& animation, const BundlePlacement& placement = {});

    void Pause() override;
    void Proceed() override;
    void Stop() override;
    void Reset() override;

    void SetPlaybackPercentage(RealFloat percentage) override;
    RealFloat GetPlaybackPercentage() override;
    RealFloat GetDuration() const override;
    String GetName() const override { return u"FxAnimationBundle"; }

protected:
    FxAnimationBundle() = default;

    void PlayInner(const AnimationRequest& request) override;
    void GoOnWithout(const FxBase& member) override;

private:
    using TrackMessage = Message<FxAnimationPlaybackInfo>;
    using TrackListener = MessageCallbackListener<FxAnimationPlaybackInfo>;

    struct AnimationInfo {
        Ref<IFxAnimation> animation;
        BundlePlacement placement;
    };

    bool SharesNodeWith(const IFxAnimation& animation) const;
    void FollowIfLongest(const Ref<IFxAnimation>& animation);
    BundlePlacement::Durations MeasureMember(const AnimationInfo& member) const;
    List<const IFxAnimation*> FindThoseToGoOnFrom(RealFloat percentage);
    void TellMembers(void (IFxAnimation::*operation)(), FxAnimationAction::Enum action);

    void OnTrackStart(const TrackMessage& message);
    void OnTrackStop(const TrackMessage& message);
    void OnTrackLoop(const TrackMessage& message);
    FxAnimationPlaybackInfo AsOwn(const TrackMessage& message);

    List<AnimationInfo> m_animations;  // walk a copy: whoever hears a member may add another
    Ref<IFxAnimation> m_longestAnimation;
    RealFloat m_longestDuration = kNoDuration;

    // Of the last Play
    Mode m_playMode = tilano::AnimationPlayMode::NotSet;
    RealFloat m_speed = 0;
    bool m_playing = false;   // until the longest member stops
    bool m_starting = false;  // that member has yet to say that it has started

    TrackListener m_trackStartListener{this, &FxAnimationBundle::OnTrackStart};
    TrackListener m_trackStopListener{this, &FxAnimationBundle::OnTrackStop};
    TrackListener m_trackLoopListener{this, &FxAnimationBundle::OnTrackLoop};
};

}
