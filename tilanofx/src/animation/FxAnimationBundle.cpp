/*
 * Passes each call on the bundle to its members and lets the longest of them speak for the whole.
 * A play is translated for each member by its placement, while the start, stop and loop messages
 * of the longest come back through three listeners and go out again under the bundle's name. Two
 * flags, m_playing and m_starting, decide which of those messages belong to the current play.
 * Members that easing has taken to places of their own are left there when a play or a new
 * percentage goes on from the current position.
 */
#include "animation/FxAnimationBundle.h"

#include "core/diagnostics/Trace.h"
#include "host/HostCalls.h"
#include "host/ids/NativeIdReferenced.h"
#include "object/TypeRegistry.h"

#include <algorithm>

namespace morvik::fx {

namespace {

const TypeRegistration<FxAnimationBundle> registration;

}

Ref<FxAnimationBundle> FxAnimationBundle::CreateAnimationBundle() {
    return MakeRef<NativeIdReferenced<FxAnimationBundle>>();
}

// ---- Members

void FxAnimationBundle::AddAnimation(const Ref<IFxAnimation>& animation, const BundlePlacement& placement) {
    // The work captures a plain this, so a Ref to the bundle goes along with it. A refusal is not
    // returned to the caller: null and bundles are dropped silently, a shared node leaves a trace.
    Post(Rule::Timeline, Ref(this), [this, animation, placement] {
        if (!animation || fx_cast<FxAnimationBundle>(animation)) {
            return;
        }
        if (SharesNodeWith(*animation)) {
            Debug::Trace(TraceLevel::Error,
                         "[FxAnimationBundle::AddAnimation] could not add Animation(%s). Please check if an animation "
                         "with the same node had been added before\n",
                         animation->GetName());
            return;
        }
        FollowIfLongest(animation);
        m_animations.push_back({animation, placement});
        EndWith(*animation);
    });
}

// Compares node addresses. An animation that is a member already is found by its own nodes, while
// one without nodes shares none and is let in.
bool FxAnimationBundle::SharesNodeWith(const IFxAnimation& animation) const {
    const List<const tilano::Node*>& nodes = animation.GetNodePtrs();
    return std::ranges::any_of(m_animations, [&](const AnimationInfo& member) {
        return std::ranges::find_first_of(nodes, member.animation->GetNodePtrs()) != nodes.end();
    });
}

void FxAnimationBundle::GoOnWithout(const FxBase& member) {
    m_animations.RemoveIf([&](const AnimationInfo& info) { return info.animation.get() == &member; });
    // Starts the search afresh, since a remaining member could not exceed the duration of the one
    // that left. With 5, 3 and 4 seconds and the 5 gone, 3 is followed first and then 4 takes
    // over.
    m_longestDuration = kNoDuration;
    for (const AnimationInfo& info : m_animations) {
        FollowIfLongest(info.animation);
    }
}

void FxAnimationBundle::FollowIfLongest(const Ref<IFxAnimation>& animation) {
    // The duration is read here and kept, so a member that changes its length later is not
    // measured again until another member leaves. Of two equally long members the earlier one
    // stays in the lead.
    if (const RealFloat duration = animation->GetDuration(); duration > m_longestDuration) {
        m_longestAnimation = animation;
        m_longestDuration = duration;
        animation->GetStartPlayEventSource().Bind(&m_trackStartListener);
        animation->GetStopPlayEventSource().Bind(&m_trackStopListener);
        animation->GetPingPongLoopedEventSource().Bind(&m_trackLoopListener);
    }
}

BundlePlacement::Durations FxAnimationBundle::MeasureMember(const AnimationInfo& member) const {
    const auto& [animation, placement] = member;
    const BundlePlacement::Durations durations{.member = animation->GetDuration(), .bundle = m_longestDuration};
    const RealFloat seconds = placement.GetNormalizedDuration(durations);
    // Only traced: the placement has an answer of its own for a part that takes no time.
    if (seconds == 0 && placement.addMode == FxAnimationBundleAddMode::KeepDuration) {
        Debug::Trace(TraceLevel::Debug, "[GetLoopedPosition()][%s][Duration : %f][start(%f) / end(%f)]\n",
                     animation->GetName(), seconds, placement.start, placement.end);
    }
    return durations;
}

// ---- Playing

void FxAnimationBundle::PlayInner(const AnimationRequest& request) {
    TracePlay(__func__, request);
    CallAndWait(Rule::Timeline, [&] {
        m_playMode = request.mode;
        m_speed = request.speed;
        m_playing = true;
        // Set before any member plays, because the longest may send its messages from within the
        // loop below.
        m_starting = true;

        // Both this and the percentage below are read before the first member plays, as playing
        // moves the very positions they depend on. The request's own start is used here, since the
        // resolved one no longer shows that the current place was asked for.
        const List<const IFxAnimation*> goOn = FindThoseToGoOnFrom(request.start);
        const AnimationRequest whole = request.StartedAt(GetPlaybackPercentage());
        for (const AnimationInfo& member : List(m_animations)) {
            if (auto part = member.placement.RequestFor(whole, MeasureMember(member))) {
                if (goOn.Contains(member.animation)) {
                    // In place of the position calculated from the longest member, this one sets
                    // off from wherever it stands itself.
                    part->start = CURRENT_PLAYBACK_PERCENTAGE;
                }
                member.animation->Play(*part);
            }
        }
        // From here on a stop ends the play, even if the longest member never reported a start.
        m_starting = false;
    });
}

void FxAnimationBundle::Pause() {
    TellMembers(&IFxAnimation::Pause, FxAnimationAction::Pause);
}

void FxAnimationBundle::Proceed() {
    TellMembers(&IFxAnimation::Proceed, FxAnimationAction::Proceed);
}

void FxAnimationBundle::Stop() {
    TellMembers(&IFxAnimation::Stop, FxAnimationAction::Stop);
}

void FxAnimationBundle::Reset() {
    TellMembers(&IFxAnimation::Reset, FxAnimationAction::Reset);
}

void FxAnimationBundle::TellMembers(void (IFxAnimation::*operation)(), FxAnimationAction::Enum action) {
    // The call goes to every member, including those with the add mode None, which a play leaves
    // out. A stop message from the longest clears m_playing, so Proceed has to set it again, or
    // the next stop of that member would not be passed on.
    Post(Rule::Timeline, Ref(this), [=, this] {
        for (const AnimationInfo& member : List(m_animations)) {
            (member.animation.get()->*operation)();
        }
        const FxAnimationPlaybackInfo info = Report(action, m_speed, m_playMode);
        if (action == FxAnimationAction::Proceed) {
            m_playing = true;
            SourceHelperPlayStart(info);
        } else {
            SourceHelperPlayStop(info);
        }
    });
}

// ---- Where it stands

void FxAnimationBundle::SetPlaybackPercentage(RealFloat percentage) {
    Post(Rule::Timeline, Ref(this), [this, percentage] {
        // Found before the loop, because moving the longest member changes the percentage that is
        // compared. The mode is that of the last play; before the first one it is NotSet, and each
        // placement falls back on its own.
        const List<const IFxAnimation*> stay = FindThoseToGoOnFrom(percentage);
        for (const AnimationInfo& member : List(m_animations)) {
            if (const auto position = member.placement.PositionAt(percentage, m_playMode, MeasureMember(member))) {
                IFxAnimation& animation = *member.animation;
                // A member that stays is still given a percentage, the one it has, so that it gets
                // the same call as the others.
                animation.SetPlaybackPercentage(stay.Contains(&animation) ? animation.GetPlaybackPercentage()
                                                                          : *position);
            }
        }
    });
}

// On the way, easing has brought each member to a place of its own, which the percentage of the longest does not tell.
// Whoever names that percentage means to go on from there. A marker whose timeline stands elsewhere has no such place,
// and joins the others. But if the longest stands elsewhere itself, there is nothing to join.
List<const IFxAnimation*> FxAnimationBundle::FindThoseToGoOnFrom(RealFloat percentage) {
    // 0 and 1 are left out, so naming either end places the members by calculation. The value for
    // the current percentage asks for the present place outright and needs no comparison.
    const bool isOnTheWay = percentage != 0 && percentage != 1;
    List<const IFxAnimation*> found;
    if (percentage == CURRENT_PLAYBACK_PERCENTAGE || (isOnTheWay && percentage == GetPlaybackPercentage())) {
        for (const AnimationInfo& member : m_animations) {
            if (member.animation->IsOnItsWay() || !m_longestAnimation->IsOnItsWay()) {
                found.push_back(member.animation);
            }
        }
    }
    return found;
}

RealFloat FxAnimationBundle::GetPlaybackPercentage() {
    return CallAndWait(Rule::Timeline, [this] {
        // Without any member followed so far there is no position to report.
        return m_longestAnimation ? m_longestAnimation->GetPlaybackPercentage() : kNoPercentage;
    });
}

RealFloat FxAnimationBundle::GetDuration() const {
    return CallAndWait(Rule::Timeline, [this] { return m_longestDuration; });
}

// ---- What the longest member says

void FxAnimationBundle::OnTrackStart(const TrackMessage& message) {
    // Cleared even if the message is not passed on, so that the next stop counts as the end of
    // this play.
    m_starting = false;
    if (m_playing) {
        SourceHelperPlayStart(AsOwn(message));
    }
}

// A stop ahead of the start is that of the play before, and must not end this one. Nor must it end the next, which a
// listener may begin: so the flag changes first.
void FxAnimationBundle::OnTrackStop(const TrackMessage& message) {
    // The old value decides whether the stop is reported, and m_starting becomes the new one.
    // While starting, m_playing thus stays true; afterwards it turns false, and a second stop goes
    // unreported.
    if (std::exchange(m_playing, m_starting)) {
        SourceHelperPlayStop(AsOwn(message));
    }
}

void FxAnimationBundle::OnTrackLoop(const TrackMessage& message) {
    if (m_playing) {
        SourceHelperPingPongLooped(AsOwn(message));
    }
}

FxAnimationPlaybackInfo FxAnimationBundle::AsOwn(const TrackMessage& message) {
    // A copy, so the other listeners of the member still see its own name. Apart from the sender,
    // the values remain those of the longest member.
    FxAnimationPlaybackInfo info = message.payload;
    info.m_animation = this;
    return info;
}

}
