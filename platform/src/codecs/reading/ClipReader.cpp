/*
 * Opens a clip as a track of pictures, one of sound, or both, and starts them together. Each track
 * owns a demuxer, since the two read at their own pace: the pictures take the first, and the sound
 * opens another if that is gone. On starting, the pictures go first and the sound follows at the
 * time they report.
 */
#include "platform/codecs/ClipReader.h"

#include "codecs/reading/StreamDecoder.h"

#include <cmath>

namespace morvik::platform {
namespace {

// Each thread takes a picture's memory, and several clips are open at once. Six are hardly slower than eight.
int ThreadCountFor(const AVCodecParameters& video) {
    // 1920 by 1080 is 2,073,600 pixels and gets eight threads; 3840 by 2160 is 8,294,400 and gets
    // six.
    constexpr int64_t large = 4'000'000;  // pixels
    return int64_t{video.width} * video.height < large ? 8 : 6;
}

template <class T>
std::shared_ptr<T> OpenTrack(std::unique_ptr<Demuxer> demuxer, AVMediaType type, int threadCount) {
    // The stream belongs to its demuxer, so it is looked up in the one that the decoder will own.
    // A null demuxer simply gives a null track.
    AVStream* stream = demuxer ? demuxer->FindStream(type) : nullptr;
    auto decoder = stream ? StreamDecoder::Open(std::move(demuxer), *stream, threadCount) : nullptr;
    return decoder ? std::make_shared<T>(std::move(decoder)) : nullptr;
}

}

std::unique_ptr<ClipReader> ClipReader::Open(const ClipSource& source, Wanted wanted) {
    auto demuxer = Demuxer::Open(source);
    if (!demuxer) {
        return nullptr;
    }
    const AVStream* video = demuxer->FindStream(AVMEDIA_TYPE_VIDEO);
    const bool hasAudio = demuxer->FindStream(AVMEDIA_TYPE_AUDIO);
    if (!video && !hasAudio) {
        LogFailure("The clip has neither pictures nor sound", source.path);
        return nullptr;
    }

    auto reader = std::make_unique<ClipReader>();
    if (wanted.video && video) {
        // Read before the demuxer is given away, as `video` points into it.
        const int threadCount = ThreadCountFor(*video->codecpar);
        // Leaves the demuxer null, which is how the sound below knows to open its own.
        reader->m_video = OpenTrack<VideoTrack>(std::exchange(demuxer, nullptr), AVMEDIA_TYPE_VIDEO, threadCount);
        if (!reader->m_video) {
            return nullptr;
        }
    }
    // Wanted pictures that cannot be opened fail the whole clip, but sound that cannot leaves it
    // silent.
    if (wanted.audio && hasAudio) {
        reader->m_audio =
            OpenTrack<AudioTrack>(demuxer ? std::move(demuxer) : Demuxer::Open(source), AVMEDIA_TYPE_AUDIO, 1);
    }
    return reader;
}

double ClipReader::Duration() const {
    if (m_video) {
        return m_video->Duration();
    }
    return m_audio ? m_audio->Duration() : 0;
}

std::optional<double> ClipReader::Start(double time) {
    if (!std::isfinite(time)) {
        LogFailure("Cannot start the clip", "the time is no number");
        return std::nullopt;
    }
    // NaN was refused above because std::max would let it through. Sound alone keeps a negative
    // time and can begin with silence, yet the time returned is 0 at least.
    const std::optional<double> start = m_video ? m_video->Start(std::max(time, 0.0)) : time;
    const bool isStarted = start && (!m_audio || m_audio->Start(*start));
    return isStarted ? std::optional(std::max(*start, 0.0)) : std::nullopt;
}

// Others may still hold the tracks, so letting go of them here would not stop them; closing does.
void ClipReader::Close() {
    if (m_video) {
        m_video->Close();
    }
    if (m_audio) {
        m_audio->Close();
    }
}

}
