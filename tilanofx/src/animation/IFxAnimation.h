#pragma once

#include "animation/AnimationRequest.h"
#include "host/FxType.h"
#include "host/messages/MessageSource.h"

#include <atomic>
#include <source_location>

namespace morvik::fx {

class IFxAnimation;

// What has caused an animation's message. Java gets these numbers.
struct FxAnimationAction {
    enum Enum : int32_t { None = -1, Pause = 0, Reset = 1, Stop = 2, Proceed = 3 };
};

// Says that an animation has started, stopped or turned at an end of its range.
struct FxAnimationPlaybackInfo {
    Ref<IFxAnimation> m_animation;
    RealFloat m_value = 0;  // the speed
    tilano::AnimationPlayMode::Enum m_playMode = tilano::AnimationPlayMode::NotSet;
    tilano::Interpolate::Function m_function = tilano::Interpolate::NoEasing;
    FxAnimationAction::Enum m_action = FxAnimationAction::None;
};

// Anything that plays from 0 to 1 and tells when it starts, stops and turns.
//
// Any thread may call it. Requests run on the render thread in the order they were made, together with those to
// timeline controls; queries wait for them. Listeners run there too, and may do anything to the animation.
class IFxAnimation : public FxType<IFxAnimation, FxBase> {
public:
    using Mode = tilano::AnimationPlayMode::Enum;
    using Easing = tilano::Interpolate::Function;
    using EventSource = IMessageSource<FxAnimationPlaybackInfo>;

    static constexpr TypeIdentity kIdentity{typeids::kIFxAnimation, u"morvik::fx::IFxAnimation"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/IFxAnimation"> s_javaWrapperClass{};

    static constexpr RealFloat CURRENT_PLAYBACK_PERCENTAGE = AnimationRequest::kCurrentPercentage;
    // Where an animation stands that has no way to go.
    static constexpr RealFloat kNoPercentage = -1;

    ~IFxAnimation() override;

    // Without a request: all of it, once.
    void Play(const AnimationRequest& request = {});
    void Play(RealFloat start, RealFloat end, RealFloat speed = 1, Mode mode = tilano::AnimationPlayMode::Once,
              Easing function = tilano::Interpolate::NoEasing, RealFloat delay = 0);

    virtual void Pause() = 0;
    // Goes on after a pause.
    virtual void Proceed() = 0;
    // These two stop at the end and at the beginning.
    virtual void Stop() = 0;
    virtual void Reset() = 0;
    // An old name of Stop. Always true.
    virtual bool Complete();

    // Also stops; what was playing can Proceed from there.
    virtual void SetPlaybackPercentage(RealFloat percentage) = 0;
    virtual RealFloat GetPlaybackPercentage() = 0;
    // Whether that percentage tells of a place on its way. The timeline of a marker may stand elsewhere. Render thread.
    virtual bool IsOnItsWay() const { return true; }
    // In seconds.
    virtual RealFloat GetDuration() const = 0;
    virtual String GetName() const = 0;

    // It plays that control or animation, and ends with the last of those. Under the host lock.
    void EndWith(FxBase& played);

    EventSource& GetStartPlayEventSource() { return m_startPlayEventSource; }
    EventSource& GetStopPlayEventSource() { return m_stopPlayEventSource; }
    EventSource& GetPingPongLoopedEventSource() { return m_pingPongLoopedEventSource; }

    // The nodes that it drives, which are there to be compared and may be gone. Under the host lock.
    const List<const tilano::Node*>& GetNodePtrs() const { return m_nodePtrs; }

protected:
    IFxAnimation() = default;

    // Is called on the thread that calls Play.
    virtual void PlayInner(const AnimationRequest& request) = 0;
    void TracePlay(const char* operation, const AnimationRequest& request,
                   const std::source_location& where = std::source_location::current()) const;

    // Once the messages that are under way have been heard, it sends none again, and so holds nobody who listens.
    virtual void End();
    // That has ended, but not all that it plays.
    virtual void GoOnWithout(const FxBase& /*played*/) {}

    // Ignores null.
    void AddNodePtr(const tilano::Node* node);

    // A message about this animation, with the easing of the last Play.
    FxAnimationPlaybackInfo Report(FxAnimationAction::Enum action, RealFloat speed, Mode mode);
    FxAnimationPlaybackInfo ReportStart(const AnimationRequest& request);

    // What is raised during an update, or off the render thread, is heard a little later.
    void SourceHelperPlayStart(const FxAnimationPlaybackInfo& info) { Raise(m_startPlayEventSource, info); }
    void SourceHelperPlayStop(const FxAnimationPlaybackInfo& info) { Raise(m_stopPlayEventSource, info); }
    void SourceHelperPingPongLooped(const FxAnimationPlaybackInfo& info) { Raise(m_pingPongLoopedEventSource, info); }

private:
    using Source = MessageSource<FxAnimationPlaybackInfo>;

    void Raise(Source& source, const FxAnimationPlaybackInfo& info);
    void LetGoOf(FxBase& played);

    Source m_startPlayEventSource;
    Source m_stopPlayEventSource;
    Source m_pingPongLoopedEventSource;
    std::atomic<Easing> m_interpolateFunction = tilano::Interpolate::NoEasing;
    List<const tilano::Node*> m_nodePtrs;
    List<FxBase*> m_played;  // each says when it ends
};

}
