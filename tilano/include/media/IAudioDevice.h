#pragma once

#include "media/IMediaReaderTrack.h"
#include "media/MediaFrameList.h"

namespace morvik::tilano {

// The sink that plays the frames pushed into it. A pump pushes while the player's thread calls the rest.
class IAudioDevice : public MediaFrameList {
public:
    static Ref<IAudioDevice> New();

    // Takes on the track's format.
    virtual bool Open(const Ref<IMediaReaderTrack>& track) = 0;
    virtual bool Play() = 0;
    virtual bool Pause() = 0;
    // A linear gain.
    virtual void SetVolume(RealFloat volume) = 0;
    // The seconds of sound that have been played.
    virtual RealFloat GetCurrentPosition() const = 0;
    virtual MediaStatus GetStatus() const = 0;
    // Leaves out about that much of the sound that comes next, without a click. It counts as played.
    virtual void Skip(RealFloat seconds) = 0;

    // What has been played makes room without a word, but has a second of sound behind it.
    uint32_t GetRetryMs() const override { return 20; }

protected:
    using MediaFrameList::MediaFrameList;
};

}
