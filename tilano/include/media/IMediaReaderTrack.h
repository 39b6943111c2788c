#pragma once

#include "media/IMediaFrame.h"

namespace morvik::tilano {

// The sound or the pictures of an open clip. One thread reads; any may ask the rest meanwhile.
class IMediaReaderTrack : public Referenced {
public:
    // Null when no frame is ready, and at the end.
    virtual Ref<IMediaFrame> Read() = 0;
    // Starts this track alone anew at that time, when the reader has started it before. For the thread that reads.
    virtual bool Start(RealFloat time) = 0;
    // Gives back the decoder's memory and threads until the next start. Likewise.
    virtual void Rest() = 0;
    // Pictures that are over by that time need no longer come.
    virtual void SkipTo(RealFloat /*time*/) {}
    // Active for as long as frames can come.
    virtual MediaStatus GetStatus() const = 0;
    virtual MediaTrackType GetType() const = 0;
    // How many decoded frames may wait to be shown.
    virtual uint32_t GetMaxFrameSlots() const = 0;
};

}
