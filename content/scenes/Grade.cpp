/*
 * Colours a node through engine effects, or a single colour by arithmetic, with Tone as the curve
 * behind both.
 */
#include "content/scenes/Grade.h"

#include "content/scenes/Nodes.h"
#include "drawables/effects/ColorAdjustEffect.h"
#include "drawables/effects/ColorCurveEffect.h"

#include <algorithm>
#include <cmath>

namespace morvik::content {

using namespace tilano;

namespace {

// A parabola through the three tones.
Color Tone(const Grade& grade, float level) {
    const float steep = std::lerp(level, SmoothStep(0, 1, level), grade.contrast);
    // How far the midtones lie off the straight line. The factor below is 1 at a `steep` of 0.5
    // and 0 at both ends, so all three tones are met.
    const Color bend = grade.midtones - Mix(grade.shadows, grade.highlights, 0.5f);
    return Mix(grade.shadows, grade.highlights, steep) + bend * (4 * steep * (1 - steep));
}

}

void Grade::AddTo(TransformNode& node) const {
    if (saturation != 0) {
        AddEffect<ColorAdjustEffect>(node, [this](auto& effect) { effect.Saturation = saturation; });
    }
    // Saturation is copied into the other side, so that a change of it alone adds no curve.
    if (*this != Grade{.saturation = saturation}) {
        const Canvas curves({256, 1}, [this](Vector2 at) { return Tone(*this, (at.x + 1) / 2); });
        AddEffect<ColorCurveEffect>(node, [&](auto& effect) { effect.setTexture(curves.ToTexture()); });
    }
}

Color Grade::Apply(const Color& color) const {
    const auto [darkest, lightest] = std::minmax({color.r, color.g, color.b});
    const float grey = (darkest + lightest) / 2;
    // At a saturation of -1 the factor is 0 and only the grey is left.
    const Color vivid = Mix({grey, grey, grey}, color, 1 + saturation);
    return {Tone(*this, vivid.r).r, Tone(*this, vivid.g).g, Tone(*this, vivid.b).b};
}

}
