/*
 * Reads the edge-softening attributes of a control and later turns them into a wipe effect on one
 * of its nodes. Load fills a plain value and touches no node. SoftenEdges reads that value and
 * takes the width and height from the node's base size at the time of the call, so the node needs
 * its size by then.
 */
#include "controls/AntiAliasSettings.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "core/registry/ClassFactory.h"
#include "drawables/EdgeSoft.h"
#include "drawables/effects/AntiAliasWipeEffect.h"
#include "graphics/GraphicsDevice.h"
#include "scene/RenderableNode.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

Ref<AntiAliasWipeEffect> CreateAntiAliasWipeEffect(int width, int height, uint32_t edges, int level) {
    const auto effect = ClassFactory::Instance().Create<AntiAliasWipeEffect>(AntiAliasWipeEffect::s_ClassNameHash);
    if (effect) {
        effect->Width = width;
        effect->Height = height;
        effect->Boundary = edges;
        effect->AADepth = level;
        effect->Initialize();
    }
    return effect;
}

}

AntiAliasSettings AntiAliasSettings::Load(const ControlAttributes& attributes, int defaultLevel, const char* warning) {
    constexpr std::pair<const char16_t*, EdgeSoft::Edges> kEdgeKeys[] = {
        {u"Left", EdgeSoft::FirstColumns},
        {u"Right", EdgeSoft::LastColumns},
        {u"Top", EdgeSoft::FirstRows},
        {u"Bottom", EdgeSoft::LastRows},
    };

    // FindInteger gives an empty optional for a missing key, and that compares as less than 0, so
    // a missing key means off.
    AntiAliasSettings settings{.enabled = FindInteger(attributes, u"Enable Antialias") > 0};
    // A level that is present is taken even when softening is off. The default and the warning are
    // only for the enabled case.
    if (const std::optional<int> level = FindInteger(attributes, u"Level")) {
        settings.level = *level;
    } else if (settings.enabled) {
        settings.level = defaultLevel;
        Debug::Trace(TraceLevel::Warning, warning, settings.enabled, settings.level);
    }
    for (const auto& [key, edge] : kEdgeKeys) {
        // Each edge is a flag of its own: "Left" = 1 and "Top" = 1 give FirstColumns | FirstRows.
        if (FindInteger(attributes, key) > 0) {
            settings.edges |= edge;
        }
    }
    return settings;
}

void AntiAliasSettings::SoftenEdges(RenderableNode& node) const {
    if (!enabled || GraphicsDevice::GetUseMSAA() || node.HasEffect(WipeEffect::s_ClassNameHash)) {
        return;
    }
    const Vector3 size = node.GetBaseSize();
    node.AddEffect(CreateAntiAliasWipeEffect(SaturatingCast<int>(size.x), SaturatingCast<int>(size.y), edges, level));
}

}
