#pragma once

#include "animation/AnimationParameters.h"
#include "animation/FxControlsAnimationNode.h"
#include "animation/IFxAnimation.h"

namespace morvik::fx {

// Has controls glide to where a change puts them. BeginAnimation makes the change at once, but the controls go on
// showing where they were; they arrive as the percentage goes to 1.
//
// The end that a play heads for decides where the controls belong: to 0 takes the change back at once, and to 1 makes
// it anew. What arrives at neither leaves that as it is. Of several animations of a control the newest decides,
// and while it heads for 0 the one before it.
//
// Stop, Reset, its destruction, a play that ends at 1, and the end of the scene finish it, and it does nothing from
// then on. Played back to 0, it does nothing until it is played again.
// Its time passes only while one of the controls is updated. Play and SetPlaybackPercentage wait.
class FxControlsAnimation : public FxType<FxControlsAnimation, IFxAnimation> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxControlsAnimation, u"morvik::fx::FxControlsAnimation"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxControlsAnimation"> s_javaWrapperClass{};

    static Ref<FxControlsAnimation> CreateAnimation();
    ~FxControlsAnimation() override;

    // Gives each percentage that is set a frame of its own, as long as the host keeps up and nobody takes a picture.
    // Call it before the next.
    void SetFrameBase(bool frameBase) { m_frameBase = frameBase; }
    // False when it has been begun before. Waits.
    bool BeginAnimation(const AnimationParameters& parameters);

    void Pause() override;
    void Proceed() override;
    void Stop() override;
    // Puts the scenes back where they came from, wherever they are by then. A jump to a marker is not undone.
    void Reset() override;

    void SetPlaybackPercentage(RealFloat percentage) override;
    // 0 when it is finished.
    RealFloat GetPlaybackPercentage() override;
    RealFloat GetDuration() const override;
    String GetName() const override { return u"FxControlsAnimation"; }

protected:
    FxControlsAnimation() = default;

    void PlayInner(const AnimationRequest& request) override;
    void End() override;

private:
    enum class State { NotBegun, Begun, Stopped, Reset, Home /* played back to 0 */ };

    // Runs `work` on the render thread, in order with the other requests, if it is begun and not finished then.
    template <class Work>
    void Request(Work work);

    void ClaimNodes();
    void AllocateControlNodes();
    void InjectControls();

    void HeadFor(RealFloat end);
    void FindFirstPlaces();
    bool ReparentControls();
    void UndoReparentControls();
    void SetMarkers();
    void UndoMarkers();

    void Finish(State state, FxAnimationAction::Enum action);
    void RemoveFromTree();
    void Clear();

    void OnLooped();
    void OnEnd();
    FxAnimationPlaybackInfo ReportPlayState(FxAnimationAction::Enum action);

    bool GoesFrameByFrame() const;
    void AskForNextFrame();
    void ApplyPendingPercentage();
    void SkipToNewestPercentage();
    void SetPlaybackPercentage_Inner(RealFloat percentage);

    State m_state = State::NotBegun;
    RealFloat m_heading = 0;       // the end that decides where the controls belong
    RealFloat m_askedHeading = 0;  // the one that will, once no newer animation decides
    AnimationParameters m_parameters;
    Ref<tilano::AnimationPlayState> m_playState;           // drives all the nodes
    List<Ref<controls::FxControlsAnimationNode>> m_nodes;  // those of the mapped scenes, then those of the controls

    bool m_frameBase = false;
    List<RealFloat> m_pendingPercentages;
};

}
