#pragma once

#include "animation/IFxAnimation.h"

#include <string>

namespace morvik::test {

// Listens to the three sources of an animation, which it does not keep alive. A host must be running.
class AnimationLog {
public:
    explicit AnimationLog(fx::IFxAnimation& animation);

    // Settles, and returns what was heard since the last call: each message's source and, unless it is None, its
    // action, as in "start loop:Stop stop:Pause".
    std::string Take();

private:
    using Listener = fx::MessageCallbackListener<fx::FxAnimationPlaybackInfo>;

    Listener::Callback NoteAs(const char* source);

    std::string m_heard;  // under the host lock
    Listener m_start{NoteAs("start")};
    Listener m_stop{NoteAs("stop")};
    Listener m_loop{NoteAs("loop")};
};

}
