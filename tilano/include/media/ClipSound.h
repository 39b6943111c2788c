#pragma once

#include "media/IAudioDevice.h"
#include "media/IMediaPlayer.h"
#include "media/MediaFramePump.h"

#include <optional>

namespace morvik::tilano {

// The sound of an open clip on screen. It follows the pictures wherever their time goes on, takes a line and a thread
// for that, and gives them back after a while of silence. Times are in seconds of the clip.
// Its player's lock guards it.
class ClipSound {
public:
    using DeviceMaker = function<Ref<IAudioDevice>()>;

    ClipSound(const Ref<IMediaReaderTrack>& track, const DeviceMaker& makeDevice)
        : m_track(track), m_makeDevice(makeDevice) {}

    // Takes a line ahead of the clip's turn, and keeps it until then. The track was to start at `time`, and did so at
    // `actual`. False when there is no device.
    bool Prepare(RealFloat time, RealFloat actual);
    // A linear gain.
    void SetVolume(RealFloat volume);

    // These do what IMediaPlayer says.
    RealFloat Follow(const IMediaPlayer::PictureTime& pictures);
    void Hold();

private:
    bool OpenDevice();
    void StartAnew(RealFloat time);
    void SetPlaying(bool plays);
    bool IsAwayFrom(RealFloat time) const;
    void CatchUp(RealFloat time, RealFloat delay);

    const Ref<IMediaReaderTrack> m_track;
    const DeviceMaker m_makeDevice;
    Ref<IAudioDevice> m_device;
    Ref<MediaFramePump> m_pump;
    RealFloat m_volume = 0;
    std::optional<RealFloat> m_preparedOffset;  // by which the track started late, until it is first heard
    bool m_isEarly = false;                     // prepared, and neither heard nor held yet
    RealFloat m_start = 0;                      // the time at which the device began
    bool m_isPlaying = false;
    bool m_isInStep = false;       // since it was last held
    RealFloat m_delay = 0;         // in seconds; 0 while it is not worth mending
    RealFloat m_delayedSince = 0;  // the time from which on that did not grow
};

}
