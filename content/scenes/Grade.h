#pragma once

#include "content/scenes/Canvas.h"
#include "scene/TransformNode.h"

namespace morvik::content {

// How a theme colours the pictures. As it is made, it changes nothing and costs nothing.
struct Grade {
    float saturation = 0;             // -1 leaves grey
    float contrast = 0;               // 1 is a full S curve
    Color shadows = Color::Black;     // what black becomes
    Color midtones = Rgb(0x808080);   // middle grey
    Color highlights = Color::White;  // and white

    bool operator==(const Grade&) const = default;

    void AddTo(tilano::TransformNode& node) const;
    // About what the engine makes of a colour under this grade.
    Color Apply(const Color& color) const;
};

}
