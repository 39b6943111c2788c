#include "media/ClipSound.h"

#include <cmath>

namespace morvik::tilano {
namespace {

// A sound that was prepared is not decoded for longer than this many seconds before it is heard.
constexpr RealFloat kLongestStep = 1;
// Up to this many seconds away from the pictures, a sound is in step.
constexpr RealFloat kLongestDelay = 0.04f;
// One that has fallen further behind leaves out what it is late by. But while the machine is busy it would stutter even
// more: so first it has to keep up for a while.
constexpr RealFloat kSteadyDelay = 0.02f;
constexpr RealFloat kSteadyTime = 1;

// Half of the 2048 samples that the platform decodes at a time, in seconds.
constexpr RealFloat kHalfFrame = 0.023f;

}

bool ClipSound::Prepare(RealFloat time, RealFloat actual) {
    m_start = time;
    m_preparedOffset = actual - time;
    m_isEarly = OpenDevice() && m_pump->Start(actual);
    return m_isEarly;
}

bool ClipSound::OpenDevice() {
    m_device = m_makeDevice();
    if (!m_device || !m_device->Open(m_track)) {
        m_device.reset();
        return false;
    }
    m_device->SetVolume(m_volume);
    m_pump = MakeRef<MediaFramePump>(m_track, m_device);
    return true;
}

void ClipSound::SetVolume(RealFloat volume) {
    m_volume = volume;
    if (m_device) {
        m_device->SetVolume(volume);
    }
}

// The pump has read nothing yet when a prepared sound is first heard, so that can leave out some, but not go back.
RealFloat ClipSound::Follow(const IMediaPlayer::PictureTime& pictures) {
    const auto& [first, now, hasLeapt] = pictures;
    const auto preparedOffset = std::exchange(m_preparedOffset, std::nullopt);
    if (preparedOffset && !m_pump->HasRested() && now >= m_start && now <= m_start + kLongestStep) {
        m_start = now;
        m_pump->DropBefore(now + *preparedOffset - kHalfFrame);
    } else if (!m_pump || m_pump->HasRested() || ((!m_isPlaying || hasLeapt) && IsAwayFrom(now))) {
        StartAnew(now < first + kLongestDelay ? first : now);  // a click is to be heard whole
    }
    if (!m_pump) {  // nor a device
        return 0;
    }
    SetPlaying(true);
    const RealFloat heard = m_device->GetCurrentPosition();
    const RealFloat lead = m_start + heard - now;
    if (m_isInStep) {
        CatchUp(now, -lead);
        return 0;
    }
    m_isInStep = heard > 0;
    return m_isInStep ? lead : 0;
}

bool ClipSound::IsAwayFrom(RealFloat time) const {
    return std::abs(m_start + m_device->GetCurrentPosition() - time) > kLongestDelay;
}

// Beside the caller's thread.
void ClipSound::StartAnew(RealFloat time) {
    Hold();
    if (m_device) {
        m_device->Clear();  // its pump has it too, and may still wait for the track
    }
    Ref<MediaFramePump> previous = std::exchange(m_pump, nullptr);
    if (OpenDevice()) {
        m_start = time;
        m_pump->StartAnew(time, std::move(previous));
    }
}

void ClipSound::CatchUp(RealFloat time, RealFloat delay) {
    if (delay < kLongestDelay) {
        m_delay = 0;
    } else if (m_delay == 0 || delay > m_delay + kSteadyDelay) {
        m_delay = delay;
        m_delayedSince = time;
    } else if (time > m_delayedSince + kSteadyTime) {
        m_device->Skip(delay);
        m_delay = 0;
    }
}

void ClipSound::Hold() {
    m_isInStep = false;
    m_delay = 0;
    SetPlaying(false);
    if (m_pump && !m_pump->IsActive()) {  // nobody else would give the line back
        m_preparedOffset.reset();
        m_pump.reset();
        m_device.reset();
    }
}

void ClipSound::SetPlaying(bool plays) {
    const bool wasEarly = std::exchange(m_isEarly, false);
    if (plays == std::exchange(m_isPlaying, plays) && !wasEarly) {
        return;
    }
    m_pump->RestAfter(plays ? kWaitForever : MediaFramePump::kShortPauseMs);
    if (plays) {
        m_device->Play();
        m_pump->Run();
    } else {
        m_pump->Pause();
        m_device->Pause();
        m_pump->GetSink().GetSpaceGate().Signal();  // that of an early one has waited without a limit
    }
}

}
