/*
 * Passes a track's calls on to its Java counterpart, which does the decoding, and wraps each
 * decoded frame together with the track's current texture.
 */
#include "media/android/MediaReaderTrackAndroid.h"

#include "media/MediaStatistics.h"
#include "media/android/MediaFrameAndroid.h"

namespace morvik::tilano {

MediaReaderTrackAndroid::~MediaReaderTrackAndroid() {
    m_track.Call("release");
}

JavaMediaTrack MediaReaderTrackAndroid::JavaTrackOf(const IMediaReaderTrack* track) {
    // The cast gives null for a null track as well as for one of another class, and both yield an
    // empty Java track, which AudioDeviceAndroid::Open checks for.
    const auto* ours = dynamic_cast<const MediaReaderTrackAndroid*>(track);
    return ours ? ours->m_track : JavaMediaTrack();
}

Ref<IMediaFrame> MediaReaderTrackAndroid::Read() {
    // Sound frames are read here too, so their decoding counts towards the same log.
    const TimeLog::Scope timed(stats::ZarvoExporter_InputVideoFrame);
    const auto frame = m_track.Call<JavaMediaFrame>("decodeFrame");
    // Null means that no frame came out. The reader sets a texture on its video track only.
    return frame.IsSet() ? MakeRef<MediaFrameAndroid>(frame, m_texture) : nullptr;
}

bool MediaReaderTrackAndroid::Start(RealFloat time) {
    return m_track.Call<bool>("start", time);
}

void MediaReaderTrackAndroid::Rest() {
    m_track.Call("rest");
}

void MediaReaderTrackAndroid::SkipTo(RealFloat time) {
    m_track.Call("skipTo", time);
}

MediaStatus MediaReaderTrackAndroid::GetStatus() const {
    return m_track.Call<MediaStatus>("getStatus");
}

MediaTrackType MediaReaderTrackAndroid::GetType() const {
    return m_track.Call<MediaTrackType>("getType");
}

uint32_t MediaReaderTrackAndroid::GetMaxFrameSlots() const {
    return m_track.Call<uint32_t>("getMaxOutputFrames");
}

}
