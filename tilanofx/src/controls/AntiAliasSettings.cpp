#include "controls/AntiAliasSettings.h"

#include "core/diagnostics/Trace.h"

namespace morvik::fx::controls {

AntiAliasSettings AntiAliasSettings::Load(const ControlAttributes& attributes, int defaultLevel, const char* warning) {
    constexpr String kEdgesByBit[] = {u"Left", u"Right", u"Top", u"Bottom"};

    AntiAliasSettings settings{.enabled = FindInteger(attributes, u"Enable Antialias") > 0};
    if (const std::optional<int> level = FindInteger(attributes, u"Level")) {
        settings.level = *level;
    } else if (settings.enabled) {
        settings.level = defaultLevel;
        Debug::Trace(TraceLevel::Warning, warning, settings.enabled, settings.level);
    }
    for (size_t bit = 0; bit < std::size(kEdgesByBit); ++bit) {
        if (FindInteger(attributes, kEdgesByBit[bit]) > 0) {
            settings.edges |= 1u << bit;
        }
    }
    return settings;
}

}
