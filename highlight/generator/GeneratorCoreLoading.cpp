// The first half of a run, and all of it that touches scenes.

#include "core/diagnostics/Trace.h"
#include "highlight/controls/ZarvoSegment.h"
#include "highlight/controls/ZarvoTransition.h"
#include "highlight/generator/GeneratorCore.h"
#include "highlight/theme/SceneNames.h"
#include "highlight/theme/ThemeManager.h"
#include "highlight/theme/ThemeRoot.h"

#include <algorithm>

namespace morvik::zarvo {

GeneratorCore::Outcome GeneratorCore::run() {
    const BrevanProperties properties = determineBrevanProperties();
    // The theme is tested first because `pickThemeRoot` dereferences it.
    if (!m_highlightInfo.theme || !pickThemeRoot()) {
        return {.error = "Failed to load theme"};
    }
    loadThemeAndEndplate(properties);

    // Holds plain pointers to segments and transitions of the theme root, which `m_highlightInfo`
    // keeps while `composeScript` uses them.
    ThemeElements elements;
    if (!loadThemeElements(elements)) {
        return {.error = "Failed to load theme elements"};
    }
    if (const Ref<fx::FxScene>& endPlate = m_highlightInfo.endPlateScene) {
        // The scene gives seconds, so 2.5 becomes 2500 ms.
        const auto lengthMs = SaturatingCast<uint32_t>(endPlate->GetDuration(ZarvoBase::BeginMarker) * 1000.0f);
        elements.endPlate = {lengthMs, calculateEndplateOutroTimeMs(lengthMs)};
    }
    return composeScript(elements);
}

GeneratorCore::BrevanProperties GeneratorCore::determineBrevanProperties() {
    Debug::Trace(TraceLevel::Debug, "GeneratorCore::determineBrevanProperties()\n");
    return {};
}

bool GeneratorCore::pickThemeRoot() {
    const Theme& theme = *m_highlightInfo.theme;
    // Tested before the draw, because a draw from zero roots would still return index 0.
    if (theme.getThemeRootDataCount() == 0) {
        return false;
    }
    // This is the first draw of the run. Another draw before it would change the picked root and
    // all that follows.
    const ThemeRootData& root = theme.getThemeRootData(m_random.next(theme.getThemeRootDataCount()));
    Debug::Trace(TraceLevel::Debug, "picked theme root %s\n", root.sceneFile);
    m_highlightInfo.themeRoot = theme.loadThemeRoot(root);
    return m_highlightInfo.themeRoot != nullptr;
}

// The highlight goes without an end plate that does not load.
void GeneratorCore::loadThemeAndEndplate(const BrevanProperties& properties) {
    // Cleared first, so that a plate which came with the copied highlight info does not remain
    // when none is wanted.
    m_highlightInfo.endPlateScene = nullptr;
    if (properties.useEndPlate) {
        m_highlightInfo.LoadEndPlate(*m_themeManager);
    }
}

bool GeneratorCore::loadThemeElements(ThemeElements& elements) const {
    // The order is kept because the picker's draw depends on it: the same lot in another order
    // gives another segment.
    for (const Ref<ZarvoSegment>& segment : m_highlightInfo.themeRoot->getSegments()) {
        elements.segments.push_back(segment.get());
    }
    if (elements.segments.empty()) {
        Debug::Trace(TraceLevel::Error, "GeneratorCore::loadThemeElements(); No segments found!\n");
        return false;
    }
    for (const Ref<ZarvoTransition>& transition : m_highlightInfo.themeRoot->getTransitions()) {
        elements.transitions.push_back(transition.get());
    }
    // A theme root must have transitions, even though a single pick may later find none that fits.
    if (elements.transitions.empty()) {
        Debug::Trace(TraceLevel::Error, "GeneratorCore::loadThemeElements(): No transitions found!\n");
        return false;
    }
    return true;
}

// Without the marker the media end where the plate begins.
uint32_t GeneratorCore::calculateEndplateOutroTimeMs(uint32_t endPlateMs) const {
    // Called only when there is an end plate scene.
    const std::optional<tilano::Marker> mediaEnd = m_highlightInfo.endPlateScene->GetMarker(kMediaEndMarker);
    const uint32_t overlapMs = mediaEnd ? m_converter.convertFrameToMs(static_cast<float>(mediaEnd->startFrame)) : 0;
    // A plate of 4000 ms whose media end at 1500 has an outro of 2500. A marker beyond the plate's
    // end gives 0 instead of wrapping.
    return endPlateMs - std::min(overlapMs, endPlateMs);
}

}
