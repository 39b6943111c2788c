/*
 * Binds one listener to each of an animation's three sources and lets their callbacks append words
 * to one shared string. Take settles the host first, so that messages already posted are in the
 * string before it is emptied under the lock.
 */
#include "testing/fx/AnimationLog.h"

#include "host/HostLock.h"
#include "testing/fx/RunningHost.h"

namespace morvik::test {

using namespace fx;

namespace {

const char* SuffixOf(FxAnimationAction::Enum action) {
    constexpr const char* kSuffixes[] = {"", ":Pause", ":Reset", ":Stop", ":Proceed"};
    // The index is the distance from None, so the suffixes must stand in the enum's order.
    return kSuffixes[action - FxAnimationAction::None];
}

}

AnimationLog::AnimationLog(IFxAnimation& animation) {
    animation.GetStartPlayEventSource().Bind(&m_start);
    animation.GetStopPlayEventSource().Bind(&m_stop);
    animation.GetPingPongLoopedEventSource().Bind(&m_loop);
}

AnimationLog::Listener::Callback AnimationLog::NoteAs(const char* source) {
    // Keeps `this` and the bare pointer, so the log must stay where it is and `source` must be a
    // literal.
    return [this, source](const Message<FxAnimationPlaybackInfo>& message) {
        m_heard += m_heard.empty() ? "" : " ";
        m_heard += source;
        m_heard += SuffixOf(message.payload.m_action);
    };
}

std::string AnimationLog::Take() {
    RunningHost::Settle();
    const AutoHostLock lock;
    return std::exchange(m_heard, {});
}

}
