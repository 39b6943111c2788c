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
constexpr uint32_t kUnnoticedWaitMs = 40;
constexpr uint32_t kLongestWaitMs = 2000;

// A timeline that runs at the clip's own rate lands on the very ends of its frames, and cameras time those unevenly. So
// the nearest picture is due: else such times fall on either side of an end, and the film stutters. In seconds and
// frames, both are just short of half a picture at 30 a second: many a rate has times in the very middle.
constexpr RealFloat kLargestTimeMargin = 0.015f;
constexpr RealFloat kMarginInFrames = 0.45f;

// Many a file has a damaged tail, and nobody misses its last few pictures.
constexpr RealFloat kLongestFreeze = 0.5f;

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
    const bool isStarted = m_reader->Seek(time, &actual);
    m_timeOffset = actual - time;
    if (m_audioTrack && !m_encoder) {
        m_sound.emplace(m_audioTrack, [this] { return CreateAudioDevice(); });
        m_sound->SetVolume(m_volume);
    }
    if (!isStarted || (m_sound && m_clip.isDueSoon && !m_sound->Prepare(time, actual))) {
        SetStatus(MediaStatus::Error);
        return false;
    }
    if (m_videoTrack) {
        m_pump = MakeRef<MediaFramePump>(m_videoTrack, MakeRef<MediaFrameList>(m_videoTrack->GetMaxFrameSlots(), 0, 0));
        m_pump->RestAfter(m_clip.isDueSoon ? kWaitForever : 0);
        m_pump->Start(actual);
    }
    m_isAwaited = true;
    SetStatus(MediaStatus::Active);
    return true;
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
    Debug::Trace(TraceLevel::Info, "Start pumps\n");
    if (m_pump) {
        Debug::Trace(TraceLevel::Info, "Start pump %d\n", MediaTrackType::Video);
        m_pump->RestAfter(m_encoder ? kWaitForever : MediaFramePump::kShortPauseMs);
        m_pump->Run();
    }
    m_playing = true;
    return true;
}

bool MediaPlayer::Pause() {
    AutoLock lock(m_mutex);
    Debug::Trace(TraceLevel::Debug, "[MediaPlayer::Pause(%s)]\n", m_clip.path);
    Debug::Trace(TraceLevel::Info, "Pause pumps\n");
    if (m_pump) {
        Debug::Trace(TraceLevel::Info, "Pause pump %d\n", MediaTrackType::Video);
        m_pump->Pause();
    }
    if (m_status != MediaStatus::Active) {
        return true;
    }
    if (m_encoder && m_encoderSource) {
        m_encoder->DetachAudioSource(std::exchange(m_encoderSource, nullptr));
    }
    HoldSound();
    m_playing = false;
    m_isAwaited = true;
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
    m_pump.reset();
    m_sound.reset();
    m_encoderSource.reset();
    m_lastFrame.reset();
    m_playing = false;
    m_repositions = false;
    m_hasStarted = false;
    m_hasBrokenOff = false;
    m_heardUpTo = 0;
}

bool MediaPlayer::SetVolume(RealFloat volume) {
    AutoLock lock(m_mutex);
    m_volume = std::max(volume, 0.0f);  // below that the sound would grow again, upside down
    if (m_sound) {
        m_sound->SetVolume(m_volume);
    } else if (m_encoderSource) {
        m_encoderSource->SetVolume(m_volume);
    }
    return true;
}

std::optional<RealFloat> MediaPlayer::FollowWithSound(const PictureTime& pictures) {
    AutoLock lock(m_mutex);
    return m_sound ? std::optional(m_sound->Follow(pictures)) : std::nullopt;
}

void MediaPlayer::HoldSound() {
    AutoLock lock(m_mutex);
    if (m_sound) {
        m_sound->Hold();
    }
}

bool MediaPlayer::Reposition(bool awaited) {
    AutoLock lock(m_mutex);
    if (m_encoder || m_status != MediaStatus::Active) {
        return false;
    }
    m_repositions = true;
    m_isAwaited = m_isAwaited || awaited;
    return true;
}

void MediaPlayer::Update(RealFloat time) {
    AutoLock lock(m_mutex);
    if (m_videoTrack && m_textureLocation && CheckStatus(MediaStatus::Active)) {
        do {
            if (m_encoder || HasPictureFor(time)) {
                UpdatePicture(time + m_timeOffset);
            }
        } while (RestsElsewhere(time + m_timeOffset));  // the pump may have come to rest meanwhile
        m_isAwaited = m_isAwaited && !m_playing;
    }
    if (m_encoder && m_playing) {
        m_hasBrokenOff = m_textureLocation ? LacksPicture(time + m_timeOffset) : LacksSound(time);
    }
}

// On screen. Where the clip goes to another time, its old picture stands until the new one comes, and nothing waits for
// that unless it is awaited.
bool MediaPlayer::HasPictureFor(RealFloat time) {
    const bool isAwaited = m_isAwaited || IsFrameExact();
    const auto isReady = [=, this] { return isAwaited || !IsStarting(); };
    if (isReady() && (m_repositions || RestsElsewhere(time + m_timeOffset))) {
        if (!m_hasStarted) {  // a clip that runs backwards gives one picture for each start
            Show(m_pump->GetSink().Peek());
        }
        const bool isBehind = m_lastFrame && IsOver(*m_lastFrame, time + m_timeOffset);
        StartPicturesAnew(time);
        if (!isAwaited && isBehind) {  // it was hidden, or had to rest
            m_pump->GetSink().WaitForPush(kUnnoticedWaitMs);
        }
    }
    if (!isReady()) {
        Dirty::SetDirty();
    }
    return isReady();
}

// Whether the pictures have come to rest, and now go on.
bool MediaPlayer::RestsElsewhere(RealFloat time) const {
    if (!m_pump->HasRested()) {
        return false;
    }
    const Ref<IMediaFrame> frame = m_pump->GetSink().Peek();
    return !frame || (m_playing && IsOver(*frame, time));
}

bool MediaPlayer::IsStarting() const {
    return m_pump->GetSink().GetCount() == 0 && m_pump->IsActive();
}

void MediaPlayer::StartPicturesAnew(RealFloat time) {
    const auto queue = MakeRef<MediaFrameList>(m_videoTrack->GetMaxFrameSlots(), 0, 0);
    Ref<MediaFramePump> previous = std::exchange(m_pump, MakeRef<MediaFramePump>(m_videoTrack, queue));
    m_pump->RestAfter(MediaFramePump::kShortPauseMs);
    m_pump->StartAnew(time, std::move(previous));
    if (m_playing) {
        m_pump->Run();
    }
    m_timeOffset = 0;
    m_repositions = false;
    m_hasStarted = false;
}

void MediaPlayer::UpdatePicture(RealFloat time) {
    if (m_playing) {
        Show(FindDueFrame(time));
    } else if (!m_hasStarted) {
        m_pump->GetSink().GetSpaceGate().Signal();  // a pause may have closed it before the first frame came
        WaitForFrames(1);
        Show(m_pump->GetSink().Peek());
    } else {
        Debug::Trace(TraceLevel::Info, "Update called but media pump not running\n");
    }
}

// Drops the frames that are over, but never the last one in the queue. Null when the track has given none, or when the
// pump has just come to rest.
Ref<IMediaFrame> MediaPlayer::FindDueFrame(RealFloat time) const {
    const bool isExact = m_encoder || IsFrameExact();
    if (!m_encoder) {  // an export would wait for all that is left out at once, and might give up
        m_videoTrack->SkipTo(time);
    }
    if (!WaitForFrames(1)) {
        return nullptr;
    }
    MediaFrameList& queue = m_pump->GetSink();
    const auto hasSuccessor = [&] { return isExact ? WaitForFrames(2) : queue.GetCount() >= 2; };
    Ref<IMediaFrame> frame = queue.Peek();
    while (frame && IsOver(*frame, time) && hasSuccessor()) {
        queue.Pop();
        frame = queue.Peek();
    }
    if (frame && IsOver(*frame, time) && m_pump->IsActive()) {
        Dirty::SetDirty();  // a later one may still come, even if the timeline stands still
    }
    return frame;
}

// The track may end or fail at any moment, and does not say so: hence the slices.
bool MediaPlayer::WaitForFrames(uint32_t count) const {
    MediaFrameList& queue = m_pump->GetSink();
    const auto start = Platform::GetMonotonicMilliseconds();
    while (queue.GetCount() < count && m_pump->IsActive()) {
        const auto elapsed = Platform::GetMonotonicMilliseconds() - start;
        if (elapsed >= kLongestWaitMs) {
            Debug::Trace(TraceLevel::Warning, "[MediaPlayer::Update(%s)] No video frame after %d ms.\n", m_clip.path,
                         kLongestWaitMs);
            break;
        }
        if (elapsed >= kUnnoticedWaitMs && m_isAwaited && m_playing && !m_encoder) {
            HoldTime();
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

bool MediaPlayer::IsLate(RealFloat time) const {
    AutoLock lock(m_mutex);
    return m_pump && (!m_hasStarted || (m_playing && m_pump->IsActive() && IsOver(*m_lastFrame, time + m_timeOffset)));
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
    if (frame) {
        m_hasStarted = true;
    }
    if (frame && frame != m_lastFrame) {
        m_textureLocation->SetTexture(frame->GetTexture());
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
