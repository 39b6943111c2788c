/*
 * Holds what the kinds of animation share: the way into playing, the reports to listeners, and the
 * tie to the objects they play on. Play stores the easing function and hands the request to the
 * subclass's PlayInner; reports then go out as posted work. An animation tied to objects through
 * EndWith ends when the last of them does.
 */
#include "animation/IFxAnimation.h"

#include "core/diagnostics/Trace.h"
#include "host/HostCalls.h"
#include "object/TypeRegistry.h"

namespace morvik::fx {

namespace {

const TypeRegistration<IFxAnimation> registration;

}

IFxAnimation::~IFxAnimation() {
    // LetGoOf removes each object as it ends, so the bare pointers left here are still good to
    // use.
    for (FxBase* played : m_played) {
        played->m_onEnd.disconnect(this, &IFxAnimation::LetGoOf);
    }
}

void IFxAnimation::EndWith(FxBase& played) {
    // Listed only if the connection was made, so that the list and the connections stay in step.
    if (played.m_onEnd.connect(this, &IFxAnimation::LetGoOf)) {
        m_played.push_back(&played);
    }
}

void IFxAnimation::LetGoOf(FxBase& played) {
    // Null when the animation is itself being destroyed; then only the connection and the list
    // entry are cleared.
    const Ref<IFxAnimation> held = HoldIfAlive(this);
    played.m_onEnd.disconnect(this, &IFxAnimation::LetGoOf);
    m_played.Remove(&played);
    // With two objects, the end of the first leads to GoOnWithout and the end of the second to
    // End.
    if (held && m_played.empty()) {
        End();
        PostLater(Rule::Timeline, [held] { held->m_onEnd(*held); });
    } else if (held) {
        GoOnWithout(played);
    }
}

void IFxAnimation::End() {
    PostLater(Rule::Timeline, [self = Ref(this)] {
        for (Source* source :
             {&self->m_startPlayEventSource, &self->m_stopPlayEventSource, &self->m_pingPongLoopedEventSource}) {
            source->End();
        }
    });
}

void IFxAnimation::Play(RealFloat start, RealFloat end, RealFloat speed, Mode mode, Easing function, RealFloat delay) {
    Play({start, end, speed, mode, function, delay});
}

void IFxAnimation::Play(const AnimationRequest& request) {
    TracePlay("Play", request);
    // Stored before PlayInner, because Report reads it for the later pause, stop and loop
    // messages.
    m_interpolateFunction = request.function;
    PlayInner(request);
}

void IFxAnimation::TracePlay(const char* operation, const AnimationRequest& request,
                             const std::source_location& where) const {
    Debug::Trace(TraceLevel::Debug, "%s (%d) start: %f end: %f speed: %f mode: %d fn: %d delay: %f this: 0x%08x\n",
                 operation, where.line(), request.start, request.end, request.speed, request.mode, request.function,
                 request.delay, this);
}

bool IFxAnimation::Complete() {
    Debug::Trace(TraceLevel::Warning, "IFxAnimation::Complete() is deprecated. Use Stop() instead\n");
    Stop();
    return true;
}

void IFxAnimation::AddNodePtr(const tilano::Node* node) {
    if (node) {
        m_nodePtrs.push_back(node);
    }
}

FxAnimationPlaybackInfo IFxAnimation::Report(FxAnimationAction::Enum action, RealFloat speed, Mode mode) {
    return {this, speed, mode, m_interpolateFunction, action};
}

// Takes the function from the request, since a newer Play may have replaced the stored one before
// this start is reported.
FxAnimationPlaybackInfo IFxAnimation::ReportStart(const AnimationRequest& request) {
    return {this, request.speed, request.mode, request.function, FxAnimationAction::None};
}

void IFxAnimation::Raise(Source& source, const FxAnimationPlaybackInfo& info) {
    // The source is captured by reference and so has to be a member of this animation, which the
    // Ref keeps alive until the message is raised.
    Post(Rule::Timeline, Ref(this), [&source, info] { source.RaiseMessage(info); });
}

}
