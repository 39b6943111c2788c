#pragma once

#include "platform/Window.h"
#include "platform/codecs/AudioTrack.h"

#include <optional>
#include <string>

namespace morvik::platform {

class Mixer;
class MixerInput;
class Mp4File;
class PictureEncoder;
class SoundEncoder;

struct FilmSettings {
    int width = 0;  // both even
    int height = 0;
    int fps = 0;
    int videoBitrate = 0;  // bits a second
    int audioBitrate = 0;
    int keyFrameInterval = 0;  // seconds; 0, or more than 2, means 2
};

// Writes an MP4 film, H.264 with AAC, from the frames of a window and the mixed sound of audio tracks.
//
// Three threads work at once: the producer draws the next frame, a thread of the writer converts and encodes those
// before it, and whoever calls EncodeAudio encodes the sound. Any thread may call anything. Every failure is logged,
// and is final.
class MORVIK_PLATFORM_API FilmWriter : public WindowConsumer {
public:
    // Null on failure. Nothing appears under that name before Finish.
    static std::shared_ptr<FilmWriter> Open(const std::string& path, const FilmSettings& settings);
    ~FilmWriter() override;

    const FilmSettings& Settings() const { return m_settings; }

    // A frame's time stamp gives its place in the film: one for the same place replaces it, and a gap repeats the
    // picture before. Waits while the encoder is a few frames behind.
    bool Consume(Frame frame) override;
    bool NeedsAlpha() const override { return false; }
    // The seconds that the frames so far fill; nothing after a failure.
    std::optional<double> VideoTime() const;

    // Each takes effect exactly where the next frame begins, however far the encoding of the sound has come.
    // A track that is attached again goes on with the sample at which it was detached.
    std::shared_ptr<MixerInput> Attach(std::shared_ptr<AudioTrack> track);
    void SetVolume(MixerInput& input, float volume);
    void Detach(const MixerInput& input);

    // Encodes the next piece of sound, which ends with the pictures unless it has reached them already.
    // Returns the seconds that are encoded; nothing after a failure.
    std::optional<double> EncodeAudio();

    // Completes the film and gives it its name. After false, as after Abandon, an older file of that name is as it
    // was, and nothing else is left. A film without a frame is a failure.
    bool Finish();
    void Abandon();

private:
    explicit FilmWriter(const FilmSettings& settings);

    int64_t SamplesOfVideo() const;

    const FilmSettings m_settings;
    std::unique_ptr<Mp4File> m_file;
    std::unique_ptr<PictureEncoder> m_pictures;
    const std::unique_ptr<Mixer> m_mixer;

    std::mutex m_soundMutex;
    std::unique_ptr<SoundEncoder> m_sound;  // null once the writer has ended
};

}
