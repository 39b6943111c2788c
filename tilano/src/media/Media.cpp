#include "media/Media.h"

#include "content/IHostInterface.h"
#include "media/ImageSequencePlayer.h"
#include "scene/timeline/Timeline.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>
#include <cmath>

namespace morvik::tilano {
namespace {

constexpr RealFloat kInvisibleOpacity = 0.00001f;
// Up to this many seconds ahead, the player catches up by decoding. Further on, a new load is quicker.
constexpr RealFloat kLongestStep = 1;
// In an export the sound does not: a clip that started later than this many seconds would be heard out of step.
constexpr RealFloat kLatestStart = 0.1f;
// A sound that is ahead by less than this many seconds need not wait for its pictures.
constexpr RealFloat kShortestLead = 0.02f;
// A sound that has fallen behind by more than the first leaves out what it is late by. But while the machine is busy it
// would stutter even more: so first it has to keep up for a while.
constexpr RealFloat kLongestDelay = 0.04f;
constexpr RealFloat kSteadyDelay = 0.02f;
constexpr RealFloat kSteadyTime = 1;

bool IsSoundFile(const String& path) {
    return path.EndsWithCaseless(u".aac") || path.EndsWithCaseless(u".mp3");
}

// Falls from 1 to 0 over the duration, steeply at first.
double FadeOutFactor(double elapsed, double duration) {
    if (duration <= 0 || elapsed <= 0) {
        return 1;
    }
    return elapsed >= duration ? 0 : 1 + std::log10(duration / (duration + 9 * elapsed));
}

bool IsOutsideItsFrames(const Node& node) {
    return tilano_cast<Timeline>(node.GetParent()) && !node.InDuration();
}

RealFloat ShareAt(RealFloat time, const Media::SoundFade& fade) {
    const RealFloat elapsed = time - fade.startTime;
    return elapsed < fade.duration ? std::lerp(fade.from, fade.to, std::max(elapsed / fade.duration, 0.0f)) : fade.to;
}

}

Media::Media() {
    RegisterProperties();
}

Media::~Media() {
    if (m_state == State::Playing) {
        PlayingNodes().Remove(this);
    }
}

void Media::RegisterProperties() {
    m_properties.Register("Volume", &Volume);
    m_properties.Register("MediaInFrame", &MediaInFrame);
    m_properties.Register("SeekOffset", &SeekOffset);
    m_properties.Register("MediaDuration", &MediaDuration);
    m_properties.Register("FramesPerSecond", &FramesPerSecond);
    m_properties.Register("OutroVolumeRampStartTime", &OutroVolumeRampStartTime);
    m_properties.Register("OutroVolumeRampDuration", &OutroVolumeRampDuration);
}

bool Media::BindToTexture(const Ref<TextureLocation>& location) {
    m_textureLocation = location;
    return !m_player || m_player->BindToTexture(location);
}

bool Media::BindToEncoder(const Ref<IMediaEncoder>& encoder) {
    m_encoder = encoder;
    return !m_player || m_player->BindToEncoder(encoder);
}

Ref<IMediaPlayer> Media::CreatePlayer() const {
    const bool isSequence = m_mediaClip && m_mediaClip->Type.Value() == MediaClip::kImageSequence;
    return isSequence ? CreateImageSequencePlayer() : IMediaPlayer::New();
}

bool Media::Load() {
    m_player = CreatePlayer();
    if ((m_textureLocation && !m_player->BindToTexture(m_textureLocation)) ||
        (m_encoder && !m_player->BindToEncoder(m_encoder))) {
        return false;
    }
    const IMediaPlayer::Clip clip{
        .path = m_path,
        .mediaClip = m_mediaClip,
        .startTime = GetStartTime(),
        .endTime = m_endTime,
        .round = m_round,
        .audio = m_loadsSound.value_or(Volume.Value() > 0),
        .video = !IsSoundFile(m_path),
        .shownSize = m_shownSize,
        .holdsTime = m_stepsBack < 2,
    };
    if (!m_player->Load(clip)) {
        return false;
    }
    m_playerRamps = m_player->SetVolumeRamp(OutroVolumeRampStartTime.Value(), OutroVolumeRampDuration.Value());
    SetState(State::Loaded);
    return true;
}

bool Media::Play() {
    if (!m_player) {
        return false;
    }
    HoldSound();
    if (!m_player->Play()) {
        return false;
    }
    SetState(State::Playing);
    return true;
}

void Media::Pause() {
    m_pausedOnRequest = true;
    if ((m_state == State::Loaded || m_state == State::Playing) && m_player->Pause()) {
        SetState(State::Paused);
    }
}

void Media::Resume() {
    m_pausedOnRequest = false;
    if (m_state == State::Paused) {
        Play();
    }
}

void Media::Stop() {
    if (m_player) {
        m_player->Stop();
        m_player.reset();
    }
    SetState(State::Stopped);
}

void Media::SetState(State state) {
    if (state == m_state) {
        return;
    }
    if (state == State::Playing) {
        PlayingNodes().push_back(this);
    } else if (m_state == State::Playing) {
        PlayingNodes().Remove(this);
    }
    m_state = state;
    OnStateChange(state);
}

void Media::Update(GraphicsDevice&, RealFloat dt, RealFloat time, bool) {
    OnUpdate(dt, time);
    const RealFloat elapsed = time - InFrame.Value();
    if (elapsed < 0) {
        if (m_state == State::Playing && m_lastMediaTime) {  // its timeline has gone back
            Stop();
        }
        return;
    }
    if (elapsed >= Duration.Value()) {
        Stop();
        return;
    }
    const bool isLastFrame = elapsed + 1 >= Duration.Value();
    if (IsParentVisible()) {
        const RealFloat clipFrames = elapsed * (MediaDuration.Value() / Duration.Value());
        const RealFloat mediaTime = (clipFrames + MediaInFrame.Value()) / FramesPerSecond.Value();
        const bool jumps = IsJump(mediaTime);
        const bool wasStopped = m_lastMediaTime && m_state == State::Stopped;
        if (wasStopped && isLastFrame && !jumps) {
            return;  // an earlier update within this frame has shown the end
        }
        if (jumps || wasStopped) {
            Stop();
            SeekOffset = clipFrames;
        }
        m_repositions = false;
        m_failed = !UpdatePlayer(mediaTime);
        if (m_failed) {
            return;
        }
        m_lastMediaTime = mediaTime;
        m_wasUpdated = true;
    }
    if (isLastFrame) {
        Stop();
    }
}

bool Media::IsParentVisible() const {
    const auto* parent = tilano_cast<TransformNode>(GetParent());
    return parent && parent->Visible.Value() && parent->GetOpacity() > kInvisibleOpacity;
}

RealFloat Media::GetStartTime() const {
    return (MediaInFrame.Value() + SeekOffset.Value()) / FramesPerSecond.Value();
}

bool Media::IsJump(RealFloat mediaTime) const {
    if (m_repositions) {
        return true;
    }
    if (!m_lastMediaTime) {
        return mediaTime > GetStartTime() + (m_encoder ? kLatestStart : kLongestStep);
    }
    return mediaTime < *m_lastMediaTime || mediaTime > *m_lastMediaTime + kLongestStep;
}

// Loads and starts the player if need be. After a failure the next update tries again.
bool Media::UpdatePlayer(RealFloat mediaTime) {
    if (mediaTime != m_lastMediaTime) {
        m_stepsBack = mediaTime < m_lastMediaTime ? m_stepsBack + 1 : 0;
    }
    if (m_state == State::Stopped && HoldsUpScenes()) {
        HoldTime();
    }
    if (m_state == State::Stopped && !Load()) {
        Debug::Trace(TraceLevel::Error, "IMediaPlayer::Load failed\n");
        return false;
    }
    UpdateVolume(mediaTime);
    if (m_state == State::Loaded && !m_pausedOnRequest && !Play()) {
        Debug::Trace(TraceLevel::Error, "IMediaPlayer::Play failed\n");
        return false;
    }
    OnMediaTime(mediaTime);
    if (const Ref<IMediaPlayer> player = m_player) {  // a listener may have stopped the node
        player->Update(mediaTime);
        return !player->HasBrokenOff();
    }
    return true;
}

// Opening a video takes its time. Music opens fast, and joins clips that are heard already without a gap in their
// sound. Time would hardly go on if a clip held it in every frame, as one that fails or runs backwards is opened.
bool Media::HoldsUpScenes() const {
    const bool isOpenedAlways = m_failed || m_stepsBack > 1;
    return !isOpenedAlways && !m_pausedOnRequest && !m_encoder && (m_textureLocation || PlayingNodes().empty());
}

void Media::UpdateVolume(RealFloat mediaTime) {
    const RealFloat intoRamp = mediaTime - OutroVolumeRampStartTime.Value();
    const double factor = m_playerRamps ? 1 : FadeOutFactor(intoRamp, OutroVolumeRampDuration.Value());
    if (m_player) {
        m_player->SetVolume(static_cast<RealFloat>(Volume.Value() * factor) * ShareAt(mediaTime, m_soundFade));
    }
}

// ---- The sound

List<Media*>& Media::PlayingNodes() {
    static auto& nodes = *new List<Media*>;
    return nodes;
}

List<Ref<Media>> Media::GetPlaying() {
    List<Ref<Media>> playing;
    for (Media* media : PlayingNodes()) {
        playing.push_back(media);
    }
    return playing;
}

// A timeline that follows its parent's has no clock of its own, and nothing runs outside of its frames.
const Node* Media::FindMovingScene() const {
    const Node* top = this;
    const Timeline* clock = nullptr;
    while (const Node* parent = top->GetParent()) {
        const auto* timeline = tilano_cast<Timeline>(parent);
        if (timeline ? !timeline->RenderEnabled() : IsOutsideItsFrames(*parent)) {
            return nullptr;
        }
        if (timeline && (!clock || clock->Synchronous.Value())) {
            clock = timeline;
        }
        top = parent;
    }
    return clock && clock->IsPlaying() ? top : nullptr;
}

// A clip that is hidden plays on without updates, though its timeline may not. So it is checked when it is seen again.
std::optional<RealFloat> Media::CueSound(RealFloat elapsed, bool afterUpdate) {
    if (afterUpdate) {
        m_isHidden = !std::exchange(m_wasUpdated, false);
    }
    if (!m_lastMediaTime) {
        return std::nullopt;  // it is to be seen first
    }
    if (m_soundIsInStep && !m_isHidden) {
        CatchUpWithSound(*m_lastMediaTime + elapsed);
        return 0;
    }
    m_soundDelay = 0;
    const auto lead = m_isHidden ? 0 : m_player->GetSoundLead(*m_lastMediaTime + elapsed);
    const bool waits = lead > kShortestLead;
    m_soundIsInStep = lead != 0 && !waits;
    m_player->HoldSound(waits);
    if (lead > kLongestStep) {
        Reposition();
    }
    return lead;
}

void Media::CatchUpWithSound(RealFloat mediaTime) {
    const RealFloat delay = -m_player->GetSoundLead(mediaTime).value_or(0);
    if (delay < kLongestDelay) {
        m_soundDelay = 0;
    } else if (m_soundDelay == 0 || delay > m_soundDelay + kSteadyDelay) {
        m_soundDelay = delay;
        m_delayedSince = mediaTime;
    } else if (mediaTime > m_delayedSince + kSteadyTime) {
        m_player->SkipSound(delay);
        m_soundDelay = 0;
    }
}

void Media::HoldSound() {
    m_soundIsInStep = false;
    m_player->HoldSound(true);
}

Timeline* Media::FindParentTimeline() const {
    for (Node* ancestor = GetParent(); ancestor; ancestor = ancestor->GetParent()) {
        if (auto* timeline = tilano_cast<Timeline>(ancestor)) {
            return timeline;
        }
    }
    return nullptr;
}

void Media::Emit(MemoryTracer* tracer) {
    Node::Emit(tracer);
    tracer->EmitTag(u"Media");
}

}
