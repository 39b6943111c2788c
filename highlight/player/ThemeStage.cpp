#include "highlight/player/ThemeStage.h"

#include "highlight/controls/ZarvoBase.h"
#include "highlight/theme/SceneNames.h"
#include "highlight/theme/ThemeRoot.h"
#include "scene/FindNode.h"
#include "view/ControlInformation.h"
#include "view/FxView.h"

#include "core/diagnostics/Trace.h"
#include "core/registry/ClassFactory.h"
#include "core/threads/Timer.h"

#include <cmath>

namespace morvik::zarvo {

using namespace tilano;

namespace {

void MakeLooping(Timeline& layer) {
    layer.Synchronous = false;
    layer.PlaybackMode = PlaybackMode::Loop;
}

// Where it stands after running for so many frames.
void SetLoopFrame(Timeline& layer, RealFloat frames) {
    const RealFloat period = layer.Duration.Value();
    layer.SetFrame(period > 0 ? std::fmod(frames, period) : frames);
}

bool IsLoopingLayer(const Timeline& layer) {
    return layer.Name.Value().ContainsCaseless(kLoop) && !layer.GetUserData<fx::ControlInformation>();
}

}

// ---- Setting up

std::unique_ptr<ThemeStage> ThemeStage::Create(const Script& script, fx::FxView& view) {
    const std::shared_ptr<ThemeRoot> root = script.getThemeRoot();
    const Ref<fx::FxScene> scene = root ? root->getRootScene() : nullptr;
    if (!scene || !scene->GetTimeline() || !(scene->GetTimeline()->FramesPerSecond.Value() > 0)) {
        Debug::Trace(TraceLevel::Error, "ZarvoPlayer::InitializeFromScript(); Failed to create root scene.\n");
        return nullptr;
    }
    const Ref<Container> container = scene->GetDescendant<Container>(kRootContainer);
    if (!container) {
        Debug::Trace(TraceLevel::Error,
                     "ZarvoPlayer::InitializeFromScript(); Failed to get handle to root's scene container.\n");
        return nullptr;
    }

    std::unique_ptr<ThemeStage> stage(new ThemeStage(script, scene, container));
    if (script.useEndPlate()) {
        stage->TakeEndPlate(script.getEndPlateScene());
    }
    stage->TakeMotionLayer(root->getThemeRootData().markerIndex);
    stage->ShowIn(view);
    stage->Rewind();
    return stage;
}

ThemeStage::ThemeStage(const Script& script, const Ref<fx::FxScene>& rootScene, const Ref<Container>& rootContainer)
    : m_audioEvents(script.getAudioEvents()),
      m_rootScene(rootScene),
      m_rootTimeline(rootScene->GetTimeline()),
      m_rootContainer(rootContainer),
      m_converter(FramesPerSecond()) {}

// The scenes are the script's, and stay loaded for its next player.
ThemeStage::~ThemeStage() {
    Rewind();
    if (m_endPlateScene) {
        m_endPlateContainer->RemoveScene();
        m_endPlateScene->Reparent(nullptr);
    } else {
        m_rootScene->Reparent(nullptr);
    }
}

void ThemeStage::TakeEndPlate(const Ref<fx::FxScene>& scene) {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::InitializeFromScript(): Need to use end plate\n");
    m_endPlateContainer = scene ? scene->GetChildByType<Container>(0, Container::kWholeSubtree) : nullptr;
    m_endPlateScene = m_endPlateContainer ? scene : nullptr;
}

void ThemeStage::TakeMotionLayer(int32_t markerIndex) {
    m_motionTimeline = FindNodeByPrefix<Timeline>(m_rootTimeline, ZarvoBase::GetGlobalMotionSuppressionDefaultPrefix());
    if (!m_motionTimeline) {
        return;
    }
    MakeLooping(*m_motionTimeline);
    const List<Marker>& markers = m_motionTimeline->Markers.Value();
    if (markers.size() > 1 && markerIndex >= 0 && std::cmp_less(markerIndex, markers.size())) {
        m_motionStartFrame = static_cast<RealFloat>(markers[markerIndex].startFrame);
        Debug::Trace(TraceLevel::Debug, "KB: Marker:%d, startFrame:%f\n", markerIndex, m_motionStartFrame);
    }
}

void ThemeStage::ShowIn(fx::FxView& view) {
    if (m_endPlateScene) {
        view.AddChild(m_endPlateScene);
        m_endPlateScene->SetVisibility(true);
        m_endPlateContainer->SetScene(m_rootScene);
    } else {
        view.AddChild(m_rootScene);
    }
}

// ---- The clock

void ThemeStage::Play() {
    m_rootScene->SetVisibility(true);
    m_rootTimeline->Play();
    SpinUpLoopingRootTimelines();
}

void ThemeStage::SetTime(uint32_t timeMs) {
    const RealFloat frame = m_converter.snapMsToFrame(timeMs);
    Debug::Trace(TraceLevel::Debug, "Seeking to frame %.2f time %d\n", frame, timeMs);
    m_rootScene->SetVisibility(true);
    m_rootTimeline->SetFrame(frame);
    SpinUpLoopingRootTimelines();
}

void ThemeStage::SpinUpLoopingRootTimelines() {
    for (const Ref<Node>& child : m_rootTimeline->GetChildren()) {
        const Ref<Timeline> layer = tilano_cast<Timeline>(child);
        if (layer && layer != m_motionTimeline && IsLoopingLayer(*layer)) {
            MakeLooping(*layer);
            SetLoopFrame(*layer, GetFrame());
            layer->Play();
        }
    }
}

void ThemeStage::Rewind() {
    m_rootScene->SetVisibility(false);  // or its overlays would stand still on black
    NukeAnyAttachedMusic();
    m_rootTimeline->Stop();
    m_rootTimeline->SetFrame(0);
    if (m_motionTimeline) {
        m_motionTimeline->Stop();
        m_motionTimeline->SetFrame(m_motionStartFrame);
    }
    RewindEndPlate();
}

// ---- Events

void ThemeStage::ProcessBrandingEvent(const BrandingEvent& event) {
    if (m_endPlateScene && event.eventType == BrandingEvent::EventType::END_PLATE) {
        ZarvoBase::PlayFrom(*m_endPlateScene, FramesSince(event.startTimeMs));
    } else {
        RewindEndPlate();
    }
}

void ThemeStage::ShowEndOf(const BrandingEvent& event) {
    const bool isEndPlate = m_endPlateScene && event.eventType == BrandingEvent::EventType::END_PLATE;
    if (const auto begin = isEndPlate ? m_endPlateScene->GetMarker(ZarvoBase::BeginMarker) : std::nullopt) {
        m_endPlateScene->SetFrame(begin->EndFrame());
    }
}

void ThemeStage::RewindEndPlate() {
    if (m_endPlateScene) {
        m_endPlateScene->Stop();
        m_endPlateScene->SetFrame(0);
    }
}

void ThemeStage::ProcessGlobalMotionEvent(const GlobalMotionEvent& event) {
    if (!m_motionTimeline) {
        return;
    }
    RealFloat framesRun = m_converter.convertMsToFrame(event.motionLayerResumeTimeMs);
    if (event.eventType == GlobalMotionEvent::EventType::MOTION) {
        framesRun += std::max(FramesSince(event.startTimeMs), 0.0f);
        m_motionTimeline->Play();
    } else {
        m_motionTimeline->Stop();
    }
    SetLoopFrame(*m_motionTimeline, m_motionStartFrame + framesRun);
}

void ThemeStage::ProcessAudioEvent(const AudioEvent& due, bool seeking, bool muted, const Ref<IMediaEncoder>& encoder) {
    if (due.eventType != AudioEvent::EventType::BACKGROUND_MUSIC || !due.musicItem) {
        return;
    }
    const Music event = encoder ? Music{due, due.lengthMs} : JoinRounds(due);
    if (m_music && !seeking && due.startTimeMs != event.startTimeMs) {
        return;  // it goes on by itself
    }
    const int64_t offsetMs = int64_t{GetTimeMs()} - event.startTimeMs;
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayer::PopulateMusic(..., seeking=%d, startOffsetMs=%d)\n", seeking,
                 offsetMs);
    const bool startsInSilence = offsetMs < 0 && event.musicItem->getStartTimeMs() == 0;
    const Ref<Media> endingMusic = startsInSilence ? std::exchange(m_music, nullptr) : nullptr;
    NukeAnyAttachedMusic();
    m_endingMusic = endingMusic;
    if (offsetMs < event.lengthMs) {
        PopulateMusic(event, muted, encoder);
    }
}

// On screen, all rounds of the music are one clip: each new one would be heard only after it has been opened.
ThemeStage::Music ThemeStage::JoinRounds(const AudioEvent& due) const {
    Music music;
    for (const AudioEvent& event : m_audioEvents) {
        if (music.GoesOnWith(event)) {
            music.lengthMs += event.lengthMs;
            music.fadeDurationMs = event.fadeDurationMs;
        } else if (event.startTimeMs > due.startTimeMs) {
            break;
        } else {
            music = {event, event.lengthMs};
        }
    }
    return music;
}

// A stored script keeps the rounds that it was made with, though the application may have trimmed the track since.
bool ThemeStage::Music::GoesOnWith(const AudioEvent& next) const {
    return musicItem && next.musicItem && next.eventType == eventType && next.startTimeMs == startTimeMs + lengthMs &&
           fadeDurationMs == 0 && roundMs > 0 && lengthMs % roundMs == 0 && next.lengthMs <= roundMs &&
           next.musicItem->getFilename() == musicItem->getFilename() &&
           next.musicItem->getStartTimeMs() == musicItem->getStartTimeMs();
}

// The music keeps to the script's time, on which the cuts lie, however late the frame that starts it.
void ThemeStage::PopulateMusic(const Music& event, bool muted, const Ref<IMediaEncoder>& encoder) {
    using Clock = Timer::PerformanceClock;

    m_music = ClassFactory::Instance().Create<Media>(Media::s_ClassNameHash);
    if (!m_music) {
        return;
    }
    const int64_t trackStartMs = event.musicItem->getStartTimeMs();
    const RealFloat inFrame = FindFirstFrameOfMusic(event);
    const RealFloat late = inFrame - m_converter.snapMsToFrame(event.startTimeMs);
    // A media node is silent in its last frame, which would leave a gap before the next round.
    const RealFloat length = m_converter.convertMsToFrame(event.lengthMs) - late + 1;
    m_music->InFrame = inFrame;
    m_music->Duration = length;
    m_music->MediaInFrame = m_converter.convertMsToFrame(trackStartMs) + late;
    m_music->MediaDuration = length;
    m_music->SeekOffset = std::max(GetFrame() - inFrame, 0.0f);
    m_music->FramesPerSecond = FramesPerSecond();
    m_music->Volume = muted ? 0 : 1;
    m_music->OutroVolumeRampStartTime = Clock::ToSeconds(trackStartMs + event.lengthMs - event.fadeDurationMs);
    m_music->OutroVolumeRampDuration = Clock::ToSeconds(event.fadeDurationMs);
    m_music->SetPath(event.musicItem->getFilename());
    if (event.lengthMs > event.roundMs) {
        m_music->SetRound({.start = Clock::ToSeconds(trackStartMs), .duration = Clock::ToSeconds(event.roundMs)});
    }
    m_music->SetLoadsSound(true);
    m_music->BindToEncoder(encoder);
    m_rootTimeline->Attach(m_music);  // it loads itself in the update before the next drawing
}

// Sound joins a film only where a frame begins, and fades in there. Music that starts later in the present one, or with
// the next, brings along what its track has before that. A track's beginning has nothing there, so the round before it
// plays on: to its end, or, where the script uses only a part of the track and the new round starts within the frame,
// to the end of that, from which the new round takes over.
RealFloat ThemeStage::FindFirstFrameOfMusic(const AudioEvent& event) const {
    const RealFloat start = m_converter.snapMsToFrame(event.startTimeMs);
    if (start <= GetFrame() || !m_endingMusic) {
        return std::min(start, GetFrame());
    }
    const RealFloat trackEnd = m_converter.convertMsToFrame(event.musicItem->getEndTimeMs());
    const bool goesOn = m_endingMusic->GetClipDuration() * FramesPerSecond() >= trackEnd + 1;
    return goesOn && event.startTimeMs < GetNextFrameMs() ? GetFrame() + 1 : GetFrame();
}

void ThemeStage::NukeAnyAttachedMusic() {
    for (Ref<Media>* music : {&m_music, &m_endingMusic}) {
        if (*music) {
            m_rootTimeline->Detach(std::exchange(*music, nullptr));
        }
    }
}

}
