#pragma once

#include "controls/AntiAliasSettings.h"
#include "core/math/Color.h"
#include "drawables/ScaleType.h"
#include "object/ControlAttributes.h"

namespace morvik::fx::controls {

// What a scene file says about a dynamic image.
struct DynamicImageSettings {
    struct Shadow {
        bool enabled = false;
        String stubName = u"";
        Color color = Color::White;
        uint8_t opacity = 0;
        int softness = 0;  // the radius of the blur, in pixels
    };

    // Without their keys, the names and the alignments stay as they are.
    void Load(const ControlAttributes& attributes);

    String stubName = u"";
    tilano::ScaleType::Enum scaleType = tilano::ScaleType::Stretch;
    RealFloat horizontalAlignment = tilano::HorizontalAlignment::Center;
    RealFloat verticalAlignment = tilano::VerticalAlignment::Center;
    AntiAliasSettings antialias;
    Shadow shadow;
};

}
