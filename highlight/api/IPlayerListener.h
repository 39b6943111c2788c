#pragma once

#include <string>

namespace zarvoapi {

// Hears what a player does, on the render thread or under the host lock. Only a delay that is under way when the
// listener is set is told on the thread that sets it.
class IPlayerListener {
public:
    virtual ~IPlayerListener() = default;

    virtual void onComplete() = 0;
    virtual void onTimeUpdate(long timeMs) = 0;
    // Nothing plays: there is no script or theme, or a media item has thrown. A photo or a video that cannot be loaded
    // is left out of what is shown, without a word.
    virtual void onError(const std::string& message) = 0;
    virtual void onPlaybackStarted() = 0;
    // The film stands still until a photo or a video has loaded, or an export is over.
    virtual void onPlaybackDelay() = 0;
    virtual void onPlaybackDelayResolved() = 0;
};

}
