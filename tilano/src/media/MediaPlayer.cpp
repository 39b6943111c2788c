#include "media/MediaPlayer.h"

#include "content/IHostInterface.h"
#include "graphics/Texture.h"
#include "scene/Dirty.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Platform.h"

#include <algorithm>

namespace morvik::tilano {
namespace {

constexpr uint32_t kWaitSliceMs = 5;
constexpr uint32_t kLongestWaitMs = 2000;

// A timeline that runs at the clip's own rate lands on the very ends of its frames, and cameras time those unevenly. So
// the nearest picture is due: else such times fall on either side of an end, and the film stutters. In seconds and
// frames, both are just short of half a picture at 30 a second: many a rate has times in the very middle.
constexpr RealFloat kLargestTimeMargin = 0.015f;
constexpr RealFloat kMarginInFrames = 0.45f;

// Many a file has a damaged tail, and nobody misses its last few pictures.
constexpr RealFloat kLongestFreeze = 0.5f;

// Half of the 2048 samples that the platform decodes at a time, in seconds.
constexpr RealFloat kHalfSoundFrame = 0.023f;

bool IsOver(const IMediaFrame& frame, RealFloat time) {
    const RealFloat duration = frame.GetDuration();
    return time + std::min(duration * kMarginInFrames, kLargestTimeMargin) >= frame.GetPresentationTime() + duration;
}

}

Ref<IMediaPlayer> IMediaPlayer::New() {
    return MakeRef<MediaPlayer>();
}

MediaPlayer::~MediaPlayer() {
    MediaPlayer::Stop();
}

template <class T>
bool MediaPlayer::Bind(Ref<T>& binding, const Ref<T>& target) {
    AutoLock lock(m_mutex);
    if (!binding && (m_status == MediaStatus::Invalid || m_status == MediaStatus::Ready)) {
        binding = target;
    }
    return binding == target;
}

bool MediaPlayer::BindToTexture(const Ref<TextureLocation>& location) {
    return Bind(m_textureLocation, location);
}

bool MediaPlayer::BindToEncoder(const Ref<IMediaEncoder>& encoder) {
    return Bind(m_encoder, encoder);
}

bool MediaPlayer::Load(const Clip& clip) {
    AutoLock lock(m_mutex);
    if (m_reader) {
        Pause();
        Unload();
    }
    SetStatus(MediaStatus::Invalid);
    m_clip = clip;
    m_reader = CreateReader();
    if (!m_reader || !m_reader->Open(m_clip)) {
        return false;
    }
    m_audioTrack = m_reader->GetTrack(MediaTrackType::Audio);
    m_videoTrack = m_reader->GetTrack(MediaTrackType::Video);
    SetStatus(MediaStatus::Ready);
    return Seek(m_clip.startTime);
}

bool MediaPlayer::Seek(RealFloat time) {
    Debug::Trace(TraceLevel::Debug, "[MediaPlayer::Seek(%s)] %f\n", m_clip.path, time);
    if (!CheckStatus(MediaStatus::Ready)) {
        return false;
    }
    RealFloat actual = 0;
    const bool isHeard = m_audioTrack && !m_encoder;
    if (!m_reader->Seek(time, &actual) || (isHeard && !OpenAudioDevice())) {
        SetStatus(MediaStatus::Error);
        return false;
    }
    m_timeOffset = actual - time;
    if (isHeard) {
        StartPump(m_audioTrack, m_audioDevice, actual);
    }
    if (m_videoTrack) {
        StartPump(m_videoTrack, MakeRef<MediaFrameList>(m_videoTrack->GetMaxFrameSlots(), 0, 0), actual);
    }
    SetStatus(MediaStatus::Active);
    return true;
}

bool MediaPlayer::OpenAudioDevice() {
    m_audioDevice = CreateAudioDevice();
    return m_audioDevice && m_audioDevice->Open(m_audioTrack) && SetVolume(m_volume);
}

void MediaPlayer::StartPump(const Ref<IMediaReaderTrack>& track, const Ref<MediaFrameList>& sink, RealFloat startTime) {
    Ref<MediaFramePump>& pump = PumpOf(track->GetType());
    pump = MakeRef<MediaFramePump>(track, sink);
    pump->Start(startTime);
}

bool MediaPlayer::Play() {
    AutoLock lock(m_mutex);
    Debug::Trace(TraceLevel::Debug, "[MediaPlayer::Play(%s)]\n", m_clip.path);
    if (!CheckStatus(MediaStatus::Active)) {
        return false;
    }
    if (m_playing) {
        return true;
    }
    if (m_encoder && m_audioTrack) {
        m_encoderSource = m_encoder->AttachAudioSource(m_audioTrack);
    }
    SetVolume(m_volume);
    if (m_audioDevice && !m_soundIsHeld) {
        m_audioDevice->Play();
    }
    Debug::Trace(TraceLevel::Info, "Start pumps\n");
    for (size_t i = 0; i < m_pumps.size(); ++i) {
        if (m_pumps[i]) {
            Debug::Trace(TraceLevel::Info, "Start pump %d\n", i);
            m_pumps[i]->Run();
        }
    }
    if (m_audioDevice && m_soundIsHeld) {
        PumpOf(MediaTrackType::Audio)->Pause();  // it would ask for room again and again
    }
    m_playing = true;
    return true;
}

bool MediaPlayer::Pause() {
    AutoLock lock(m_mutex);
    Debug::Trace(TraceLevel::Debug, "[MediaPlayer::Pause(%s)]\n", m_clip.path);
    Debug::Trace(TraceLevel::Info, "Pause pumps\n");
    for (size_t i = 0; i < m_pumps.size(); ++i) {
        if (m_pumps[i]) {
            Debug::Trace(TraceLevel::Info, "Pause pump %d\n", i);
            m_pumps[i]->Pause();
        }
    }
    if (m_status != MediaStatus::Active) {
        return true;
    }
    if (m_encoder && m_encoderSource) {
        m_encoder->DetachAudioSource(std::exchange(m_encoderSource, nullptr));
    } else if (m_audioDevice) {
        m_audioDevice->Pause();
    }
    m_playing = false;
    return true;
}

bool MediaPlayer::Stop() {
    AutoLock lock(m_mutex);
    Pause();
    Debug::Trace(TraceLevel::Debug, "[MediaPlayer::Stop(%s)]\n", m_clip.path);
    Unload();
    m_textureLocation.reset();
    m_encoder.reset();
    SetStatus(MediaStatus::Invalid);
    return true;
}

// Keeps the bindings.
void MediaPlayer::Unload() {
    m_reader.reset();  // first: that cuts short the reads which the pumps must wait for
    m_audioTrack.reset();
    m_videoTrack.reset();
    m_pumps = {};
    m_audioDevice.reset();
    m_encoderSource.reset();
    m_lastFrame.reset();
    m_playing = false;
    m_soundIsHeld = false;
    m_soundStart.reset();
    m_hasBrokenOff = false;
    m_heardUpTo = 0;
}

bool MediaPlayer::SetVolume(RealFloat volume) {
    AutoLock lock(m_mutex);
    m_volume = std::max(volume, 0.0f);  // below that the sound would grow again, upside down
    if (m_audioDevice) {
        m_audioDevice->SetVolume(m_volume);
    } else if (m_encoderSource) {
        m_encoderSource->SetVolume(m_volume);
    }
    return true;
}

void MediaPlayer::HoldSound(bool hold) {
    AutoLock lock(m_mutex);
    if (hold == std::exchange(m_soundIsHeld, hold) || !m_audioDevice || !m_playing) {
        return;
    }
    if (hold) {
        PumpOf(MediaTrackType::Audio)->Pause();
        m_audioDevice->Pause();
    } else {
        m_audioDevice->Play();
        PumpOf(MediaTrackType::Audio)->Run();
    }
}

// The pump has read nothing yet when the sound is first cued, so that can begin with any frame.
std::optional<RealFloat> MediaPlayer::GetSoundLead(RealFloat time) {
    AutoLock lock(m_mutex);
    if (!m_audioDevice) {
        return std::nullopt;
    }
    if (!m_soundStart) {
        m_soundStart = time;
        PumpOf(MediaTrackType::Audio)->DropBefore(time + m_timeOffset - kHalfSoundFrame);
    }
    const RealFloat heard = m_audioDevice->GetCurrentPosition();
    return heard > 0 ? *m_soundStart + heard - time : 0;
}

void MediaPlayer::SkipSound(RealFloat seconds) {
    AutoLock lock(m_mutex);
    if (m_audioDevice) {
        m_audioDevice->Skip(seconds);
    }
}

void MediaPlayer::Update(RealFloat time) {
    AutoLock lock(m_mutex);
    const Ref<MediaFramePump>& pump = PumpOf(MediaTrackType::Video);
    if (pump && m_textureLocation && CheckStatus(MediaStatus::Active)) {
        UpdatePicture(*pump, time + m_timeOffset);
    }
    if (m_encoder && m_playing) {
        m_hasBrokenOff = m_textureLocation ? LacksPicture(time + m_timeOffset) : LacksSound(time);
    }
}

void MediaPlayer::UpdatePicture(const MediaFramePump& pump, RealFloat time) {
    MediaFrameList& queue = pump.GetSink();
    if (m_playing && !m_encoder && queue.GetCount() == 0 && std::exchange(m_clip.holdsTime, false)) {
        HoldTime();
    }
    if (pump.IsRunning()) {
        Show(FindDueFrame(queue, time));
    } else if (!m_lastFrame) {
        queue.GetSpaceGate().Signal();  // a pause may have closed it before the first frame came
        WaitForFrames(queue, 1);
        Show(queue.Peek());
    } else {
        Debug::Trace(TraceLevel::Info, "Update called but media pump not running\n");
    }
}

// Drops the frames that are over, but never the last one in the queue. Null when the track has given none.
Ref<IMediaFrame> MediaPlayer::FindDueFrame(MediaFrameList& queue, RealFloat time) const {
    m_videoTrack->SkipTo(time);
    if (!WaitForFrames(queue, 1)) {
        return nullptr;
    }
    const auto hasSuccessor = [&] { return m_encoder ? WaitForFrames(queue, 2) : queue.GetCount() >= 2; };
    while (IsOver(*queue.Peek(), time) && hasSuccessor()) {
        queue.Pop();
    }
    const Ref<IMediaFrame> nearest = queue.Peek();
    if (IsOver(*nearest, time) && m_videoTrack->GetStatus() == MediaStatus::Active) {
        Dirty::SetDirty();  // a later one may still come, even if the timeline stands still
    }
    return nearest;
}

// The track may end or fail at any moment, and does not say so: hence the slices.
bool MediaPlayer::WaitForFrames(MediaFrameList& queue, uint32_t count) const {
    const auto start = Platform::GetMonotonicMilliseconds();
    while (queue.GetCount() < count && m_videoTrack->GetStatus() == MediaStatus::Active) {
        if (Platform::GetMonotonicMilliseconds() - start >= kLongestWaitMs) {
            Debug::Trace(TraceLevel::Warning, "[MediaPlayer::Update(%s)] No video frame after %d ms.\n", m_clip.path,
                         kLongestWaitMs);
            break;
        }
        queue.WaitForPush(kWaitSliceMs);
    }
    return queue.GetCount() >= count;
}

// Beyond its end a whole clip would stand still too, so that time does not count.
bool MediaPlayer::LacksPicture(RealFloat time) const {
    if (!m_videoTrack) {
        return true;
    }
    if (m_videoTrack->GetStatus() != MediaStatus::Error) {
        return false;
    }
    const RealFloat duration = m_reader->GetDuration();
    const RealFloat wanted = duration > 0 ? std::min(time, duration) : time;
    return !m_lastFrame || IsOver(*m_lastFrame, wanted - kLongestFreeze);
}

// A whole track may end before its piece does: then the application has claimed too much, and the rest is silent.
bool MediaPlayer::LacksSound(RealFloat time) {
    if (m_audioTrack && m_audioTrack->GetStatus() != MediaStatus::Error) {
        m_heardUpTo = time;
    }
    return !m_audioTrack || time > m_heardUpTo + kLongestFreeze;
}

bool MediaPlayer::HasBrokenOff() const {
    AutoLock lock(m_mutex);
    return m_hasBrokenOff;
}

RealFloat MediaPlayer::GetDuration() const {
    AutoLock lock(m_mutex);
    return m_reader ? m_reader->GetDuration() : 0;
}

void MediaPlayer::Show(const Ref<IMediaFrame>& frame) {
    if (frame != m_lastFrame) {
        m_textureLocation->SetTexture(frame ? frame->GetTexture() : nullptr);
        m_lastFrame = frame;
    }
}

MediaStatus MediaPlayer::GetStatus() const {
    AutoLock lock(m_mutex);
    return m_status;
}

bool MediaPlayer::CheckStatus(MediaStatus expected) const {
    if (m_status != expected) {
        Debug::Trace(TraceLevel::Error,
                     "[MediaPlayer::CheckStatus(%s)] Invalid player state. Expected %s, actual %s.\n", m_clip.path,
                     MediaStatusToString(expected), MediaStatusToString(m_status));
    }
    return m_status == expected;
}

void MediaPlayer::SetStatus(MediaStatus status) {
    if (status != m_status) {
        Debug::Trace(TraceLevel::Debug, "[MediaPlayer::SetStatus(%s)] %s => %s\n", m_clip.path,
                     MediaStatusToString(m_status), MediaStatusToString(status));
        m_status = status;
    }
}

}
