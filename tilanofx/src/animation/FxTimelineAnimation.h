#pragma once

#include "animation/IFxAnimation.h"
#include "object/FxTimelineControl.h"

namespace morvik::fx {

// Plays one marker of a timeline control: 0 is the marker's first frame and 1 its last. Over a marker that is not
// there it plays nothing. It does not keep the control alive, and hears nothing of it after the control's Reset.
class FxTimelineAnimation : public FxType<FxTimelineAnimation, IFxAnimation> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxTimelineAnimation, u"morvik::fx::FxTimelineAnimation"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxTimelineAnimation"> s_javaWrapperClass{};

    // Null without a control. The letter case of the name does not matter.
    static Ref<FxTimelineAnimation> CreateAnimation(const Ref<FxTimelineControl>& control, const String& markerName);

    void Pause() override;
    // These three do nothing while the control is in no view. One that has never played proceeds from its beginning.
    void Proceed() override;
    void Stop() override;
    void Reset() override;

    void SetPlaybackPercentage(RealFloat percentage) override;
    // kNoPercentage when the marker is missing or has a single frame.
    RealFloat GetPlaybackPercentage() override;
    bool IsOnItsWay() const override { return GetControl()->IsOnItsWayOver(m_markerName); }
    RealFloat GetDuration() const override;
    // "[control/marker]"
    String GetName() const override;

protected:
    FxTimelineAnimation(const Ref<FxTimelineControl>& control, const String& markerName);

    void PlayInner(const AnimationRequest& request) override;
    void End() override;

private:
    Ref<FxTimelineControl> GetControl() const;
    void PlayMarker(const AnimationRequest& play);
    void StopAt(RealFloat percentage, FxAnimationAction::Enum action);
    FxAnimationPlaybackInfo ReportControl(FxAnimationAction::Enum action);
    void OnCompleteCallback(const Message<FxPlaybackInfo>& message);

    FxTimelineControl* m_control;  // null once it has ended; under the host lock
    const String m_markerName;
    MessageCallbackListener<FxPlaybackInfo> m_completeListener{this, &FxTimelineAnimation::OnCompleteCallback};
    bool m_started = false;
};

}
