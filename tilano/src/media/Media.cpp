/*
 * Keeps a clip in step with the timeline it sits in. Update turns the frame into a time within the
 * clip, ends the node outside its duration, starts it anew after a jump, and otherwise has
 * UpdatePlayer open, start and feed the player. The state decides what the next call may do, and
 * jumps are measured against the last frame that was updated. The sound has a second path:
 * CueSound works out from the clock where the node would be now, and has the player's sound
 * follow. Nodes that play stand in one shared list.
 */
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

bool IsSoundFile(const String& path) {
    return path.EndsWithCaseless(u".aac") || path.EndsWithCaseless(u".mp3");
}

// Falls from 1 to 0 over the duration, steeply at first.
double FadeOutFactor(double elapsed, double duration) {
    if (duration <= 0 || elapsed <= 0) {
        return 1;
    }
    // At the start the logarithm is that of 1, so the factor is 1; at the end it is that of 1/10,
    // which gives 0. Halfway it is about 0.26.
    return elapsed >= duration ? 0 : 1 + std::log10(duration / (duration + 9 * elapsed));
}

RealFloat ShareAt(RealFloat time, const Media::SoundFade& fade) {
    const RealFloat elapsed = time - fade.startTime;
    // Before its start a fade holds its first value. From 1 to 0 over 2 s, the share after 0.5 s
    // is 0.75. A duration of 0 switches at the start time, without a division there.
    return elapsed < fade.duration ? std::lerp(fade.from, fade.to, std::max(elapsed / fade.duration, 0.0f)) : fade.to;
}

}

Media::Media() {
    RegisterProperties();
}

Media::~Media() {
    // The shared list holds bare pointers, so a node that plays must leave it before it goes.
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

bool Media::Open(bool isDueSoon) {
    const Ref<IMediaPlayer> player = CreatePlayer();
    // The bindings come before Load, since a MediaPlayer takes no new ones once it is active.
    // Until Load succeeds the new player stays local, so a failure leaves the node without it and
    // its state unchanged.
    if ((m_textureLocation && !player->BindToTexture(m_textureLocation)) ||
        (m_encoder && !player->BindToEncoder(m_encoder))) {
        return false;
    }
    m_hasLoadedSound = LoadsSound();
    const IMediaPlayer::Clip clip{
        .path = m_path,
        .mediaClip = m_mediaClip,
        .startTime = GetStartTime(),
        .endTime = m_endTime,
        .round = m_round,
        .audio = m_hasLoadedSound,
        .video = !IsSoundFile(m_path),
        .shownSize = m_shownSize,
        .isDueSoon = isDueSoon || m_encoder,
    };
    if (!player->Load(clip)) {
        return false;
    }
    m_player = player;
    // Whether the player fades out by itself; UpdateVolume then leaves that factor out, or the
    // fade would apply twice.
    m_playerRamps = player->SetVolumeRamp(OutroVolumeRampStartTime.Value(), OutroVolumeRampDuration.Value());
    SetState(State::Loaded);
    return true;
}

bool Media::Play() {
    if (!m_player || !m_player->Play()) {
        return false;
    }
    SetState(State::Playing);
    return true;
}

void Media::Pause() {
    // Noted even when there is nothing to pause yet: a player that is opened later then stays
    // loaded until Resume.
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

// The clip stays open for its next round, if that can do without a new load.
void Media::End() {
    // The state becomes Stopped but the player is kept, and UpdatePlayer takes it up again from
    // there. Its sound must be held here, as Reposition does not silence it.
    if (m_state == State::Playing && !m_encoder && m_player->Reposition(/*awaited=*/false)) {
        HoldSound();
        SetState(State::Stopped);
    } else if (m_state != State::Stopped) {
        Stop();
    }
}

// Another load can have a sound that the last one had not.
void Media::StartAnew() {
    const bool isOpen = m_player && !m_encoder && m_hasLoadedSound == LoadsSound();
    if (!isOpen || !m_player->Reposition(/*awaited=*/m_repositions)) {
        Stop();
    }
}

void Media::SetState(State state) {
    if (state == m_state) {
        return;
    }
    if (state == State::Playing) {
        // List and state change together, and before OnStateChange, so a listener sees both up to
        // date. The early return above keeps a node from entering twice.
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
        if (m_state == State::Playing && m_lastFrame) {  // its timeline has gone back
            End();
        }
        return;
    }
    if (elapsed >= Duration.Value()) {
        End();
        return;
    }
    // With a duration of 30, frames from 29 on are the last one, and 30 is already outside.
    const bool isLastFrame = elapsed + 1 >= Duration.Value();
    if (IsParentVisible()) {
        const RealFloat mediaTime = ToMediaTime(elapsed);
        const bool jumps = IsJump(mediaTime);
        const bool wasStopped = m_lastFrame && m_state == State::Stopped;
        // Frames can be fractions: if 29 has ended the node, 29.5 would otherwise start the clip
        // again for its last moment.
        if (wasStopped && isLastFrame && !jumps) {
            return;  // an earlier update within this frame has shown the end
        }
        if (jumps || wasStopped) {
            StartAnew();
            m_cuedLeaps.reset();
            // Moves the start time to the present frame, so that a player opened below begins here
            // and not at the start of the clip.
            SeekOffset = ToClipFrames(elapsed);
        }
        m_repositions = false;
        m_failed = !UpdatePlayer(mediaTime);
        if (m_failed) {
            return;
        }
        // Both are noted at the same moment, since CueSound adds to this frame what the clock has
        // moved on since.
        m_lastFrame = elapsed;
        const Timeline* clock = FindClock();
        m_lastClockFrame = clock ? clock->GetFrame() : 0;
    }
    // Ends within the last frame, as no update need come after it. A player that is late may stay
    // until its picture is there, but an export does not wait for that.
    if (isLastFrame && (m_encoder || !m_player || !m_player->IsLate(ToMediaTime(elapsed)))) {
        End();
    }
}

bool Media::IsParentVisible() const {
    // A node whose parent is no TransformNode counts as hidden too.
    const auto* parent = tilano_cast<TransformNode>(GetParent());
    return parent && parent->Visible.Value() && parent->GetOpacity() > kInvisibleOpacity;
}

RealFloat Media::GetStartTime() const {
    return (MediaInFrame.Value() + SeekOffset.Value()) / FramesPerSecond.Value();
}

RealFloat Media::ToClipFrames(RealFloat frame) const {
    // Stretches the clip over the node's duration: with 60 clip frames over 120, frame 30 becomes
    // 15. With MediaInFrame at 10 and 25 frames a second, ToMediaTime makes that 1 s.
    return frame * (MediaDuration.Value() / Duration.Value());
}

RealFloat Media::ToMediaTime(RealFloat frame) const {
    return (ToClipFrames(frame) + MediaInFrame.Value()) / FramesPerSecond.Value();
}

bool Media::IsJump(RealFloat mediaTime) const {
    if (m_repositions) {
        return true;
    }
    if (!m_lastFrame) {
        // Before the first update there is no last frame, so the time at which a new player would
        // start is the measure.
        return mediaTime > GetStartTime() + (m_encoder ? kLatestStart : kLongestStep);
    }
    const RealFloat lastTime = ToMediaTime(*m_lastFrame);
    // After 4 s, times up to 5 s go on, while 3.9 s or 5.1 s is a jump. The same time again is
    // none.
    return mediaTime < lastTime || mediaTime > lastTime + kLongestStep;
}

// Loads and starts the player if need be. After a failure the next update tries again.
bool Media::UpdatePlayer(RealFloat mediaTime) {
    if (!m_player) {
        if (HoldsUpScenes()) {
            HoldTime();
        }
        if (!Load()) {
            Debug::Trace(TraceLevel::Error, "IMediaPlayer::Load failed\n");
            return false;
        }
    } else if (m_state == State::Stopped) {
        // End has kept this player. Back in Loaded, it is started by the same step below as a new
        // one.
        SetState(State::Loaded);
    }
    // Before Play, so that the first sound already has the right volume.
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
// sound. Time would hardly go on if a clip held it that fails in every frame.
bool Media::HoldsUpScenes() const {
    return !m_failed && !m_pausedOnRequest && !m_encoder && (m_textureLocation || PlayingNodes().empty());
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
    // Never destroyed, so that nodes which go as late as the program's exit can still take
    // themselves out.
    static auto& nodes = *new List<Media*>;
    return nodes;
}

List<Ref<Media>> Media::GetPlaying() {
    // The references keep the nodes alive while the caller goes through them, even if some stop
    // and leave the shared list meanwhile.
    List<Ref<Media>> playing;
    for (Media* media : PlayingNodes()) {
        playing.push_back(media);
    }
    return playing;
}

// A timeline that follows its parent's has no clock of its own.
const Timeline* Media::FindClock() const {
    const Timeline* clock = FindParentTimeline();
    // Climbs until a timeline keeps its own time. If none does, the topmost one is the clock.
    for (const Node* node = clock; node && clock->Synchronous.Value(); node = node->GetParent()) {
        if (const auto* timeline = tilano_cast<Timeline>(node)) {
            clock = timeline;
        }
    }
    return clock;
}

const Timeline* Media::FindRunningClock() const {
    const Timeline* clock = FindClock();
    if (!clock || !clock->IsPlaying()) {
        return nullptr;
    }
    const Timeline::Progress progress = clock->GetProgress();
    const auto* around = tilano_cast<Timeline>(clock->GetParent());
    const bool isMovedOn = !around || !around->IsChildrenUpdateSkipped();  // that is neither hidden nor frozen
    if (!isMovedOn || progress.frameDelay > 0 || !(progress.speed > 0)) {
        return nullptr;
    }
    for (const Node* node = GetParent(); node; node = node->GetParent()) {
        // One disabled ancestor is enough to stop the node's time, and so is one that lies
        // directly in a timeline and is outside its duration there.
        if (!node->Enabled.Value() || (tilano_cast<Timeline>(node->GetParent()) && !node->InDuration())) {
            return nullptr;
        }
    }
    return clock;
}

// While it is hidden it gets no updates, but its clock tells what they would be.
std::optional<RealFloat> Media::CueSound(RealFloat elapsed) {
    const Timeline* clock = FindClock();
    // If the last update was at frame 40 with the clock at 100, and the clock is now at 103, the
    // node would be at 43.
    const RealFloat frame = m_lastFrame.value_or(kUnset) + (clock ? clock->GetFrame() - m_lastClockFrame : 0);
    if (m_repositions || frame < 0 || frame + 1 >= Duration.Value()) {
        HoldSound();
        return std::nullopt;
    }
    const uint32_t leaps = clock ? clock->GetLeaps() : 0;
    // After a reset there is no earlier count, so the first cue counts as a leap as well.
    const bool hasLeapt = leaps != std::exchange(m_cuedLeaps, leaps);
    // Here elapsed is added to a time in seconds, while in Update it counts frames.
    return m_player->FollowWithSound({ToMediaTime(0), ToMediaTime(frame) + elapsed, hasLeapt});
}

void Media::HoldSound() {
    m_player->HoldSound();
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
