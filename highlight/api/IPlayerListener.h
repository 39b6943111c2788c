#pragma once

#include <string>

namespace zarvoapi {

// Hears what a player does, on the render thread or under the host lock. A delay is also told on other threads: one that
// is under way on that which sets the listener, and one for an export on that which starts it.
class IPlayerListener {
public:
    virtual ~IPlayerListener() = default;

    virtual void onComplete() = 0;
    virtual void onTimeUpdate(long timeMs) = 0;
    // There is nothing to play. A photo or a video that cannot be loaded is left out of what is shown, without a word.
    virtual void onError(const std::string& message) = 0;
    virtual void onPlaybackStarted() = 0;
    // The film stands still until a photo or a video has loaded, or an export is over.
    virtual void onPlaybackDelay() = 0;
    virtual void onPlaybackDelayResolved() = 0;
};

}
