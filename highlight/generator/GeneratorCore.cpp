/*
 * Runs a generation and reports its result, a script or an error text, to the listener.
 * `composeScript` lays out the media, shortens or lengthens that timeline for transitions and end
 * plate, and only then derives the event lists from it, because they all rely on its final times.
 * The picker and the video offsets draw from the same `m_random`, so the order of these steps is
 * part of the result.
 */
#include "highlight/generator/GeneratorCore.h"

#include "core/diagnostics/Trace.h"
#include "highlight/generator/BeatAlignment.h"
#include "highlight/generator/EventGeneration.h"
#include "highlight/generator/MusicBeats.h"
#include "highlight/generator/VideoThumbnails.h"
#include "highlight/session/CallOut.h"
#include "highlight/theme/Theme.h"

namespace morvik::zarvo {

namespace {

// The last item grows with the total, so that it still reaches the end. For 20000 ms of media and
// a plate of 3000 with an outro of 1000, the total is 21000 and the plate starts at 18000.
void adjustTimelineForEndplateOutro(uint32_t outroMs, ScriptTimeline& timeline) {
    timeline.lengthMs += outroMs;
    timeline.items.back().durationMs += outroMs;
}

}

GeneratorCore::GeneratorCore(zarvoapi::MediaList media, const RandomGenerator& random, HighlightInfo highlightInfo,
                             std::shared_ptr<const ThemeManager> themeManager, GeneratorFlags flags)
    : m_themeManager(std::move(themeManager)),
      m_flags(std::move(flags)),
      m_media(std::move(media)),
      m_random(random),
      m_highlightInfo(std::move(highlightInfo)) {
    // The stills become media items like the others, as the timeline is laid out over `m_media`.
    if (m_flags.insertVideoThumbnails) {
        m_media = insertVideoThumbnailBetweenVideos(m_media, m_flags.thumbnailFolder);
    }
}

void GeneratorCore::renderToScript(zarvoapi::IScriptRenderListener& listener) {
    Outcome outcome;
    // An exception leaves the outcome without a script and so ends in `onError`. The listener is
    // called outside the catch, so that an exception of its own does not lead to a second call.
    if (const auto thrown = CatchFrom([&] { outcome = run(); })) {
        outcome.error = *thrown;
    }
    if (outcome.script) {
        listener.onRenderComplete(outcome.script);
    } else {
        listener.onError(outcome.error);
    }
}

GeneratorCore::Outcome GeneratorCore::composeScript(const ThemeElements& elements) {
    ScriptTimeline timeline = generateMediaTimeline();
    if (timeline.items.empty()) {
        return {.error = "No media"};
    }

    MarkovPicker picker(m_random, elements.segments, elements.transitions, m_converter);
    const PickedTransitions transitions = pickTransitions(timeline, picker);
    adjustTimelineForTransitions(transitions, timeline);

    m_highlightInfo.useEndPlate = elements.endPlate.has_value();
    std::optional<uint32_t> endPlateMs;
    if (elements.endPlate) {
        endPlateMs = elements.endPlate->lengthMs;
        adjustTimelineForEndplateOutro(elements.endPlate->outroMs, timeline);
    }

    // Full videos start at their beginning whatever the other flag says. The null pointer also
    // means that no draws are taken for offsets.
    const bool startAtRandom = m_flags.randomizeVideoStart && !m_flags.useFullVideo;
    auto selections = selectContentOffsets(timeline, startAtRandom ? &m_random : nullptr);
    auto content = generateContentEvents(timeline, transitions, selections, picker);
    if (!content) {
        return {.error = "Failed to generate content events"};
    }
    auto branding = generateBrandingEvents(timeline.lengthMs, endPlateMs);
    auto audio = generateAudioEvents(timeline.lengthMs, playsMusic() ? m_highlightInfo.musicItem : nullptr);
    // Has to read the content events before they are moved into the script.
    auto motion = generateGlobalMotionEvents(*content, timeline.lengthMs);

    const auto script = Script::CreateScript(m_highlightInfo, std::move(audio), std::move(branding), std::move(motion),
                                             std::move(*content), timeline.getMediaList(), std::move(selections));
    if (!script) {
        return {.error = "Failed to create script"};
    }
    Debug::Trace(TraceLevel::Debug, "renderToScript() script=\n%s\n", script->serialize());
    return {.script = script};
}

// The plain theme has none but the person's own.
bool GeneratorCore::playsMusic() const {
    return !m_highlightInfo.theme->isZeroTheme() || m_highlightInfo.usingCustomMusic;
}

ScriptTimeline GeneratorCore::generateMediaTimeline() const {
    const Theme& theme = *m_highlightInfo.theme;
    const uint32_t minimumMs = DetermineMinimumMediaDisplayDurationMs(theme);
    // Full videos get no maximum duration and are not aligned to beats.
    if (m_flags.useFullVideo) {
        return generateTimelineForZeroTheme(m_media, minimumMs);
    }
    ScriptTimeline timeline =
        generateDisplayIntervals(m_media, minimumMs, DetermineMaximumMediaDisplayDurationMs(theme));
    if (playsMusic() && !timeline.items.empty()) {
        distributeAndBeatAlignTimeline(timeline, loadMusicBeats(m_highlightInfo.musicItem.get()));
    }
    return timeline;
}

}
