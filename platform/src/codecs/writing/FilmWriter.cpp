/*
 * Joins a picture encoder, a sound encoder and a mixer to write one MP4 file. The number of frames
 * so far is the film's clock: track changes are stamped with it, and sound is encoded towards it
 * in pieces. A mutex guards the sound encoder, whose absence marks a film that was finished or
 * abandoned. A writer comes from Open, and then ends in Finish, which keeps the film, or Abandon.
 */
#include "platform/codecs/FilmWriter.h"

#include "codecs/writing/Mixer.h"
#include "codecs/writing/PictureEncoder.h"
#include "codecs/writing/SoundEncoder.h"
#include "platform/TrimHeaps.h"

#include <algorithm>

namespace morvik::platform {
namespace {

constexpr int kMostFps = 1000;
constexpr int64_t kLongestPiece = 2048;  // samples

// Sides must be even because the colour planes have half the width and height, and the frame rate
// is used as a divisor.
bool AreUsable(const FilmSettings& settings) {
    const auto isSide = [](int pixels) { return pixels > 0 && pixels % 2 == 0; };
    return isSide(settings.width) && isSide(settings.height) && settings.fps > 0 && settings.fps <= kMostFps;
}

}

FilmWriter::FilmWriter(const FilmSettings& settings) : m_settings(settings), m_mixer(std::make_unique<Mixer>()) {}

FilmWriter::~FilmWriter() {
    // The encoders were opened on the file, so they go before it. The heaps are trimmed last, once
    // that memory has been released.
    m_sound.reset();
    m_pictures.reset();
    m_file.reset();
    TrimHeaps();
}

std::shared_ptr<FilmWriter> FilmWriter::Open(const std::string& path, const FilmSettings& settings) {
    if (!AreUsable(settings)) {
        LogFailure("A film needs an even size and a frame rate", path);
        return nullptr;
    }
    const std::shared_ptr<FilmWriter> writer(new FilmWriter(settings));
    // Each step runs only if the one before it succeeded, and a failure anywhere drops the
    // half-built writer and returns null.
    writer->m_file = Mp4File::Create(path);
    writer->m_pictures = writer->m_file ? PictureEncoder::Open(*writer->m_file, settings) : nullptr;
    writer->m_sound = writer->m_pictures ? SoundEncoder::Open(*writer->m_file, settings.audioBitrate) : nullptr;
    return writer->m_sound && writer->m_file->Begin() ? writer : nullptr;
}

bool FilmWriter::Consume(Frame frame) {
    return m_pictures->Push(std::move(frame));
}

std::optional<double> FilmWriter::VideoTime() const {
    if (m_pictures->HasFailed()) {
        return std::nullopt;
    }
    return static_cast<double>(m_pictures->FrameCount()) / m_settings.fps;
}

// Rounded up, so that sound which has come this far is not behind the pictures.
int64_t FilmWriter::SamplesOfVideo() const {
    return (m_pictures->FrameCount() * kSampleRate + m_settings.fps - 1) / m_settings.fps;
}

std::shared_ptr<MixerInput> FilmWriter::Attach(std::shared_ptr<AudioTrack> track) {
    // The change takes effect where the next frame begins, however much sound has been encoded by
    // then.
    return m_mixer->Attach(std::move(track), SamplesOfVideo());
}

void FilmWriter::SetVolume(MixerInput& input, float volume) {
    m_mixer->SetVolume(input, volume, SamplesOfVideo());
}

void FilmWriter::Detach(const MixerInput& input) {
    m_mixer->Detach(input, SamplesOfVideo());
}

std::optional<double> FilmWriter::EncodeAudio() {
    std::lock_guard lock(m_soundMutex);
    if (!m_sound) {
        return std::nullopt;
    }
    // When 5000 samples behind it asks for 2048, when 904 behind for just those, and when level or
    // ahead for a full piece.
    const int64_t behind = SamplesOfVideo() - m_sound->SampleCount();
    if (!m_sound->Write(m_mixer->Take(behind > 0 ? std::min(behind, kLongestPiece) : kLongestPiece))) {
        return std::nullopt;
    }
    return static_cast<double>(m_sound->SampleCount()) / kSampleRate;
}

bool FilmWriter::Finish() {
    std::lock_guard lock(m_soundMutex);
    // Taking the encoder out makes any later EncodeAudio return nothing. One already running is
    // waited for through the mutex.
    const auto sound = std::move(m_sound);
    bool isWhole = sound && m_pictures->Finish();
    // Pictures finish first, and the sound is then filled up to their length, stopping at the
    // first failed write.
    while (isWhole && sound->SampleCount() < SamplesOfVideo()) {
        isWhole = sound->Write(m_mixer->Take(std::min(SamplesOfVideo() - sound->SampleCount(), kLongestPiece)));
    }
    if (isWhole && sound->Finish()) {
        return m_file->Finish();
    }
    m_file->Abandon();
    return false;
}

void FilmWriter::Abandon() {
    // The lock keeps the sound encoder from being destroyed while EncodeAudio is using it on
    // another thread.
    std::lock_guard lock(m_soundMutex);
    m_sound.reset();
    m_pictures->Abandon();
    m_file->Abandon();
}

}
