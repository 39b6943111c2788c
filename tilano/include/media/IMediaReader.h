#pragma once

#include "media/IMediaPlayer.h"
#include "media/IMediaReaderTrack.h"

namespace morvik::tilano {

// Opens a clip and gives its tracks. One thread at a time, and any: it neither touches GL nor waits for the render
// thread. Releasing it ends the tracks.
class IMediaReader : public Referenced {
public:
    static Ref<IMediaReader> New();

    virtual bool Open(const IMediaPlayer::Clip& clip) = 0;
    // Starts the tracks, once, at `time` or a little before; `actual`, which may be null, tells where. To start
    // elsewhere, open the clip in another reader.
    virtual bool Seek(RealFloat time, RealFloat* actual) = 0;
    // Null when the clip has no such track, or was opened without it.
    virtual Ref<IMediaReaderTrack> GetTrack(MediaTrackType type) const = 0;
    virtual MediaStatus GetStatus() const = 0;
    // The seconds of pictures that the file claims to have; 0 when it does not tell.
    virtual RealFloat GetDuration() const { return 0; }
};

}
