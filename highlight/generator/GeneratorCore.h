#pragma once

#include "highlight/api/IScriptRenderListener.h"
#include "highlight/generator/BrevanRules.h"
#include "highlight/generator/GeneratorFlags.h"
#include "highlight/generator/MarkovPicker.h"
#include "highlight/generator/ScriptTimeline.h"
#include "highlight/script/Script.h"

namespace morvik::zarvo {

// One generation run, over copies of all that a generator holds. The same inputs always give the same script, so the
// order of the draws is fixed: the theme root, the transitions, the starts inside videos, the segments.
class GeneratorCore {
public:
    struct EndPlateTiming {
        uint32_t lengthMs = 0;
        uint32_t outroMs = 0;  // the part of it that runs after the media have ended
    };

    // What the run needs to know of the scenes it has loaded.
    struct ThemeElements {
        std::vector<ISegment*> segments;
        std::vector<ITransition*> transitions;
        std::optional<EndPlateTiming> endPlate;
    };

    // Either of the two.
    struct Outcome {
        std::shared_ptr<Script> script;
        std::string error;
    };

    // On any thread. Writes the stills between videos, if the flags ask for them.
    GeneratorCore(zarvoapi::MediaList media, const RandomGenerator& random, HighlightInfo highlightInfo,
                  std::shared_ptr<const ThemeManager> themeManager, GeneratorFlags flags);

    // Under the host lock, and only once. Ends with exactly one call of the listener.
    void renderToScript(zarvoapi::IScriptRenderListener& listener);

    // The second half of that, after the scenes have been loaded. There must be a theme.
    Outcome composeScript(const ThemeElements& elements);

private:
    struct BrevanProperties {
        bool useEndPlate = true;
    };

    Outcome run();
    static BrevanProperties determineBrevanProperties();
    bool pickThemeRoot();
    void loadThemeAndEndplate(const BrevanProperties& properties);
    bool loadThemeElements(ThemeElements& elements) const;
    uint32_t calculateEndplateOutroTimeMs(uint32_t endPlateMs) const;
    bool playsMusic() const;
    ScriptTimeline generateMediaTimeline() const;

    const std::shared_ptr<const ThemeManager> m_themeManager;  // first, so that its session outlives the scenes
    const GeneratorFlags m_flags;
    const FramesToMsConverter m_converter{BrevanRules::BrevanFramesPerSecond};
    zarvoapi::MediaList m_media;
    RandomGenerator m_random;
    HighlightInfo m_highlightInfo;
};

}
