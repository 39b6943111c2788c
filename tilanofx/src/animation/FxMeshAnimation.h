#pragma once

#include "animation/IFxAnimation.h"
#include "drawables/meshes/AsyncAnimTrack.h"

namespace morvik::fx {

// Plays one free-running track of a skeletal mesh, which holds all the state. Playing or placing the track eases its
// weight in among the mesh's other tracks, and stopping eases it out.
class FxMeshAnimation : public FxType<FxMeshAnimation, IFxAnimation> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxMeshAnimation, u"morvik::fx::FxMeshAnimation"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxMeshAnimation"> s_javaWrapperClass{};

    static Ref<FxMeshAnimation> CreateInstance(const Ref<tilano::AsyncAnimTrack>& track);
    ~FxMeshAnimation() override;

    // Holds the pose, with its weight.
    void Pause() override;
    void Proceed() override;
    // Neither moves the track.
    void Stop() override;
    void Reset() override;

    void SetPlaybackPercentage(RealFloat percentage) override;
    RealFloat GetPlaybackPercentage() override;
    RealFloat GetDuration() const override;
    String GetName() const override;

    void SetWeightBlendMode(tilano::AnimBlendMode::Enum mode);
    // The lengths are in milliseconds. Every function but InOutCubic counts as linear.
    void SetWeightEasingParameters(Easing easeIn, RealFloat easeInLength, Easing easeOut, RealFloat easeOutLength);

protected:
    explicit FxMeshAnimation(const Ref<tilano::AsyncAnimTrack>& track);

    void PlayInner(const AnimationRequest& request) override;

private:
    void EaseOut(FxAnimationAction::Enum action);
    FxAnimationPlaybackInfo ReportTrack(FxAnimationAction::Enum action);
    void TrackEnd();
    void TrackLooped();

    const Ref<tilano::AsyncAnimTrack> m_track;
};

}
