/*
 * Keeps the controls on screen in step with one current event of the script. LoadSegment and
 * LoadTransition take the same path: MoveTo sets the cursor, frees what is over and gets the
 * event's own controls, Show puts them in their containers, StartShownControls sets them going,
 * and PreloadAhead prepares what follows. These steps hand on their results through m_cursor,
 * m_frame and m_shown, so their order matters. SetScript and setFrameToMsConverter have to come
 * before the first load.
 */
#include "highlight/player/ZarvoPlayManager.h"

#include "highlight/controls/ZarvoContent.h"
#include "highlight/theme/ThemeRoot.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"

namespace morvik::zarvo {

using korvi::MediaItemType;

namespace {

// Whatever is not a transition is written as S. The address tells apart two controls that bear the
// same name.
String Describe(const Ref<ZarvoBase>& control) {
    if (!control) {
        return u"[null]";
    }
    const char* kind = fx::fx_cast<ZarvoTransition>(control) ? "T" : "S";
    return Format(u"%s/'%s'/%p", kind, control->GetName(), control.get());
}

void TraceUnknownControl(const std::string& name) {
    Debug::Trace(TraceLevel::Error, "ZarvoPlayManager::PreloadForEvent(); The theme has no control '%s'\n", name);
}

// Needs at least one media item, which PreloadSegment checks beforehand; only the first one is
// used.
ContentInfo ContentOf(const ScriptSegment& segment, const FramesToMsConverter& converter, RealFloat frame) {
    // A window plays at its natural speed, whatever media duration the script gives it.
    const bool isWindow = segment.videoMode == VideoPlaybackMode::WINDOW;
    // How far the film is into the segment. If it starts at frame 60 and the film is at 75, this
    // is 15; for a segment loaded ahead, at frame 45, it is -15, which becomes 0 below.
    const RealFloat skipped = frame - converter.snapMsToFrame(segment.globalStartTimeMs);
    return {
        .path = segment.mediaItems.front()->getFilename(),
        .startFrame = SaturatingCast<uint32_t>(converter.convertMsToFrame(segment.mediaStartOffsetMs)),
        .mediaDuration = converter.convertMsToFrame(isWindow ? segment.segmentDurationMs : segment.mediaDurationMs),
        .duration = converter.convertMsToFrame(segment.segmentDurationMs),
        .skipped = skipped < 1 ? 0 : skipped,  // less than a frame is no seek
        .still = segment.videoMode == VideoPlaybackMode::STILL,
    };
}

}

void ZarvoPlayManager::SetScript(std::shared_ptr<Script> script, const Ref<Container>& rootContainer,
                                 const Ref<fx::FxView>& view) {
    // The cursor is an index into the old script's events, so it has to be reset before another
    // script takes their place.
    InvalidateControls();
    m_script = std::move(script);
    m_rootContainer = rootContainer;
    m_view = view;
}

// The converter and the encoder stay as they are; whoever wants the encoder gone has to unbind it
// too, as ZarvoPlayer::DestroyPlayer does.
void ZarvoPlayManager::Clear() {
    SetScript(nullptr, nullptr, nullptr);
}

void ZarvoPlayManager::InvalidateControls() {
    m_shown.clear();
    m_controls.ReleaseAll();
    m_cursor = kNoEvent;
}

// ---- Showing

Ref<ZarvoSegment> ZarvoPlayManager::LoadSegment(const ContentEvent& event, RealFloat frame) {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayManager::LoadSegment(); S/'%s'\n", event.segment.segmentName);
    // Must come before the lookup, as this is what gets the segment into the cache if it was not
    // loaded ahead.
    MoveTo(event, frame);
    const Ref<ZarvoSegment> segment = m_controls.getLoadedSegment(event.segment);
    Show(segment, m_rootContainer, event.segment.globalStartTimeMs);
    StartShownControls(frame);
    PreloadAhead();
    Debug::Trace(TraceLevel::Debug, "    ZarvoPlayManager::LoadSegment(); segment: %s\n", Describe(segment));
    return segment;
}

Ref<ZarvoSegment> ZarvoPlayManager::LoadTransition(const ContentEvent& event, RealFloat frame,
                                                   Ref<ZarvoSegment>& fromSegment) {
    Debug::Trace(TraceLevel::Debug, "ZarvoPlayManager::LoadTransition(); T/'%s'; From: S/'%s'; To: S/'%s'\n",
                 event.transitionEventName, event.from.segmentName, event.to.segmentName);
    // Has to run before MoveTo, which overwrites the cursor that this compares with.
    TraceTransitionAfterTransition(event);
    MoveTo(event, frame);
    const Ref<ZarvoTransition> transition = m_controls.getLoadedTransition(event);
    // The segments are shown inside the transition's containers, so without a transition neither
    // can be shown, even if it is loaded.
    fromSegment = transition ? m_controls.getLoadedSegment(event.from) : nullptr;
    const Ref<ZarvoSegment> toSegment = transition ? m_controls.getLoadedSegment(event.to) : nullptr;
    if (transition) {
        // The transition goes first, then from, then to: DescribeShownControls and SetOffsets read
        // m_shown by these places.
        Show(transition, m_rootContainer, event.startTimeMs);
        Show(fromSegment, transition->GetFromContainer(), event.from.globalStartTimeMs);
        Show(toSegment, transition->GetToContainer(), event.to.globalStartTimeMs);
    } else {
        m_rootContainer->RemoveScene();
    }
    StartShownControls(frame);
    PreloadAhead();
    Debug::Trace(TraceLevel::Debug, "    ZarvoPlayManager::LoadTransition(); fromSegment: %s\n", Describe(fromSegment));
    Debug::Trace(TraceLevel::Debug, "    ZarvoPlayManager::LoadTransition(); toSegment: %s\n", Describe(toSegment));
    return toSegment;
}

// A slow frame that passes over a short segment is no fault of the script's.
void ZarvoPlayManager::TraceTransitionAfterTransition(const ContentEvent& event) const {
    // The cursor still names the event shown before. A step from event 3 to 4 is looked at; one
    // from 3 to 5, or a seek back to 2, is not.
    if (m_cursor == kNoEvent || FindEventIndex(event) != m_cursor + 1) {
        return;
    }
    const ContentEvent& old = m_script->getContentEvents()[m_cursor];
    if (old.eventType != ContentEvent::TRANSITION) {
        return;
    }
    Debug::Trace(
        TraceLevel::Error,
        "ZarvoPlayManager::LoadTransition(); ERROR! Script is transitioning from one transition to another!\n");
    Debug::Trace(TraceLevel::Error, "    Old transition: T/'%s'; From: S/'%s'; To: S/'%s'\n", old.transitionEventName,
                 old.from.segmentName, old.to.segmentName);
    Debug::Trace(TraceLevel::Error, "    New transition: T/'%s'; From: S/'%s'; To: S/'%s'\n", event.transitionEventName,
                 event.from.segmentName, event.to.segmentName);
}

// By address: an event of no length has the start time of the next.
int32_t ZarvoPlayManager::FindEventIndex(const ContentEvent& event) const {
    // The event must be an element of the script's own vector, as a copy would give a meaningless
    // index. The difference counts elements, not bytes: the fifth event gives 4.
    return static_cast<int32_t>(&event - m_script->getContentEvents().data());
}

// What is over goes first, so that its controls are free again however many events the frame has passed.
void ZarvoPlayManager::MoveTo(const ContentEvent& event, RealFloat frame) {
    m_cursor = FindEventIndex(event);
    // Set before anything is loaded, since PreloadMediaForSegment reads it to tell how much of a
    // segment has gone by.
    m_frame = frame;
    m_shown.clear();
    m_controls.ReleaseOldControls(event, m_cursor);
    // Finds the controls ready if PreloadAhead got to this event; after a seek, loading may start
    // only here.
    if (!PreloadForEvent(m_cursor)) {
        Debug::Trace(TraceLevel::Error,
                     "ZarvoPlayManager::GetFreshControl(); ERROR! Both control and backup are in use.\n");
    }
}

void ZarvoPlayManager::Show(const Ref<ZarvoBase>& control, const Ref<Container>& container, uint32_t startTimeMs) {
    // What is skipped here gets no entry in m_shown, so it is neither started nor given an offset
    // later.
    if (!control || !container) {
        return;
    }
    control->SetVisibility(true);
    container->SetNodeControl(control);
    m_shown.push_back({control, startTimeMs});
}

// Those that play already are left alone: to a video, the slightest step back is a jump.
void ZarvoPlayManager::StartShownControls(RealFloat frame) {
    for (const auto& [control, startTimeMs] : m_shown) {
        // A control whose Play answers false is not moved to its offset here.
        if (!control->IsPlaying() && control->Play()) {
            ZarvoBase::PlayFrom(*control, frame - m_converter.snapMsToFrame(startTimeMs));
        }
    }
}

// Unlike StartShownControls, this also moves controls that play already. With the film at frame
// 100, a transition that began at 90, its from segment at 40 and its to segment at 90 get the
// offsets 10, 60 and 10.
void ZarvoPlayManager::SetOffsets(RealFloat frame) {
    std::vector<RealFloat> offsets;  // of a segment, or of a transition and its two segments
    for (const auto& [control, startTimeMs] : m_shown) {
        offsets.push_back(frame - m_converter.snapMsToFrame(startTimeMs));
        ZarvoBase::PlayFrom(*control, offsets.back());
    }
    if (!offsets.empty()) {
        Debug::Trace(TraceLevel::Debug, "Setting offset to %.2f\n", offsets[0]);
    }
    if (offsets.size() == 3) {
        Debug::Trace(TraceLevel::Debug, "Setting from and to segment offsets to %.2f, %.2f\n", offsets[1], offsets[2]);
    }
}

// After Clear there is neither a root container nor a shown control, so this does nothing.
void ZarvoPlayManager::KeepClocksRunning() {
    if (m_rootContainer) {
        m_rootContainer->GetTimeline()->ForceParentUpdate();
    }
    for (const ShownControl& shown : m_shown) {
        shown.control->GetTimeline()->ForceParentUpdate();
    }
}

String ZarvoPlayManager::DescribeShownControls() const {
    const auto describe = [this](size_t i) { return Describe(i < m_shown.size() ? m_shown[i].control : nullptr); };
    if (m_shown.empty()) {
        return u"None";
    }
    // The first entry settles the kind, because LoadTransition shows the transition before its
    // segments.
    if (fx::fx_cast<ZarvoTransition>(m_shown.front().control)) {
        return Format(u"%s; From: %s; To: %s", describe(0), describe(1), describe(2));
    }
    return describe(0);
}

// ---- Loading ahead

// Two events, because the segment between two transitions may be too short to load a photo in.
void ZarvoPlayManager::PreloadAhead() {
    const std::vector<ContentEvent>& events = m_script->getContentEvents();
    const int32_t eventsAhead = events[m_cursor].eventType == ContentEvent::TRANSITION ? 2 : 1;
    // With the cursor at 4 on a transition, events 5 and 6 are prepared; in a script of six events
    // the limit is 5, so only that one is. On the last event the loop does not run at all.
    const int32_t last = std::min(m_cursor + eventsAhead, static_cast<int32_t>(events.size()) - 1);
    for (int32_t index = m_cursor + 1; index <= last; ++index) {
        if (!PreloadForEvent(index)) {
            return;  // the rest is loaded when its controls are free
        }
    }
}

void ZarvoPlayManager::SharpenPhotos() {
    // Takes in the segments that were loaded ahead as well as those on screen. The photo is shared
    // within one segment only, because all slots of a segment show its first media item.
    for (const Ref<ZarvoSegment>& segment : m_controls.GetSegments()) {
        const auto photo = MakeRef<SharedPhoto>();  // decoded once for all of its slots
        for (const Ref<ZarvoContent>& slot : segment->GetZarvoContents()) {
            slot->SharpenPhoto(photo, m_context->GetThreadPoolDispatcher(), m_view);
        }
    }
}

bool ZarvoPlayManager::PreloadForEvent(int32_t index) {
    const ContentEvent& event = m_script->getContentEvents()[index];
    switch (event.eventType) {
        case ContentEvent::SEGMENT:
            return PreloadSegment(event.segment, index);
        case ContentEvent::TRANSITION:
            // The first of the three that finds no free control ends the chain. What was loaded
            // before it is found again at the next try.
            return PreloadTransition(event, index) && PreloadSegment(event.from, index) &&
                   PreloadSegment(event.to, index);
        default:
            return true;
    }
}

bool ZarvoPlayManager::PreloadTransition(const ContentEvent& event, int32_t eventIndex) {
    if (m_controls.getLoadedTransition(event)) {
        return true;
    }
    const Ref<ZarvoBase> named = m_script->getThemeRoot()->findTransitionByName(event.transitionEventName);
    if (!named) {
        TraceUnknownControl(event.transitionEventName);
        // True although nothing was loaded: false means that controls are in use, and waiting
        // would not bring a name that the theme lacks. PreloadAhead can thus go on to the next
        // event.
        return true;
    }
    return m_controls.GetFreshControl(named, ControlKey::OfTransition(event), eventIndex) != nullptr;
}

bool ZarvoPlayManager::PreloadSegment(const ScriptSegment& segment, int32_t eventIndex) {
    // Often the case when the transition before has already loaded this segment as its to side.
    // Its media are then not loaded a second time.
    if (m_controls.getLoadedSegment(segment)) {
        return true;
    }
    const Ref<ZarvoBase> named = m_script->getThemeRoot()->findSegmentByName(segment.segmentName);
    if (!named) {
        TraceUnknownControl(segment.segmentName);
        return true;
    }
    const Ref<ZarvoBase> fresh = m_controls.GetFreshControl(named, ControlKey::OfSegment(segment), eventIndex);
    if (const Ref<ZarvoSegment> control = fx::fx_cast<ZarvoSegment>(fresh); control && !segment.mediaItems.empty()) {
        PreloadMediaForSegment(*control, segment);
    }
    // Only the control counts: a segment without media items is ready too, with its slots left
    // alone.
    return fresh != nullptr;
}

void ZarvoPlayManager::PreloadMediaForSegment(ZarvoSegment& control, const ScriptSegment& segment) {
    const MediaItemType::Enum type = segment.mediaItems.front()->getMediaItemType();
    const ContentInfo content = ContentOf(segment, m_converter, m_frame);
    Dispatcher& worker = m_context->GetThreadPoolDispatcher();
    const List<Ref<ZarvoContent>>& slots = control.GetZarvoContents();
    for (const Ref<ZarvoContent>& slot : slots) {
        // Comes before the load, because the encoder gets the sound only of media loaded after it
        // is bound.
        slot->SetMediaEncoder(m_encoder);
        if (type == MediaItemType::PHOTO) {
            slot->StartLoadingImageAsset(content, worker, m_view);
        } else if (type == MediaItemType::VIDEO && slot == slots[0]) {
            // A video is loaded once, by the first slot, and the others join that slot's asset.
            // This relies on the loop reaching slot 0 first. A photo is instead requested by every
            // slot, and other media types load nothing.
            slot->StartLoadingVideoAsset(content, worker, m_view);
        } else if (type == MediaItemType::VIDEO) {
            slot->JoinCurrentZarvoContentAsset(slots[0]);
        }
    }
}

}
