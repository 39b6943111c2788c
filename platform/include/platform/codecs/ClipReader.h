#pragma once

#include "platform/codecs/AudioTrack.h"
#include "platform/codecs/ClipSource.h"
#include "platform/codecs/VideoTrack.h"

namespace morvik::platform {

// An open video or audio file, with those of its tracks that were asked for. Any thread may use it.
// Every failure is logged.
class MORVIK_PLATFORM_API ClipReader {
public:
    struct Wanted {
        bool audio = true;
        bool video = true;
    };

    // Null unless the source holds a clip. A clip may lack either track; pictures that can't be decoded are a failure,
    // while such sound is only left out.
    static std::unique_ptr<ClipReader> Open(const ClipSource& source, Wanted wanted);

    // Null for a track that is absent.
    const std::shared_ptr<AudioTrack>& Audio() const { return m_audio; }
    const std::shared_ptr<VideoTrack>& Video() const { return m_video; }

    // In seconds: that of the pictures, or else of the sound.
    double Duration() const;

    // Starts both tracks, also anew, at one and the same time, which it returns: `time` or a little earlier.
    // Before 0, sound alone begins with silence; pictures begin at 0.
    std::optional<double> Start(double time);

    void Close();

private:
    std::shared_ptr<AudioTrack> m_audio;
    std::shared_ptr<VideoTrack> m_video;
};

}
