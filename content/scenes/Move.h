#pragma once

#include "core/math/Vector2.h"
#include "core/text/StringEncoded.h"

namespace morvik::content {

// What is seen of a photo.
struct Shot {
    float zoom = 1;  // at least 1 for a photo that is to fill the screen
    Vector2 aim;     // from (-1, -1), the top left, to (1, 1) of the room that the zoom leaves: no edge can show
};

enum class Pace {
    Glide,  // sets off at speed, under the transition, and comes softly to rest
    Punch,  // most of the way within a beat, then on slowly
};

// How the view travels over a photo. Each move of a theme becomes one segment.
struct Move {
    String name;
    Shot from;
    Shot to;
    Pace pace = Pace::Glide;
};

namespace moves {

inline const Move kStill{u"Still"};

inline const Move kZoomIn{u"Zoom in", {1.0f}, {1.14f}};
inline const Move kZoomOut{u"Zoom out", {1.15f}, {1.0f}};
inline const Move kInToTopLeft{u"In to top left", {1.0f, {-0.7f, -0.6f}}, {1.16f, {-0.7f, -0.6f}}};
inline const Move kInToRight{u"In to right", {1.0f, {0.8f, -0.1f}}, {1.16f, {0.8f, -0.1f}}};
inline const Move kOutFromLeft{u"Out from left", {1.16f, {-0.8f, 0}}, {1.0f, {-0.8f, 0}}};
inline const Move kOutFromTopRight{u"Out from top right", {1.16f, {0.7f, -0.6f}}, {1.0f, {0.7f, -0.6f}}};

inline const Move kPanLeft{u"Pan left", {1.12f, {0.95f, 0}}, {1.12f, {-0.95f, 0}}};
inline const Move kPanRight{u"Pan right", {1.12f, {-0.95f, 0}}, {1.12f, {0.95f, 0}}};
inline const Move kTiltUp{u"Tilt up", {1.14f, {0, 0.9f}}, {1.14f, {0, -0.95f}}};
inline const Move kTiltDown{u"Tilt down", {1.14f, {0, -0.95f}}, {1.14f, {0, 0.7f}}};
inline const Move kClimb{u"Climb", {1.08f, {-0.9f, 0.8f}}, {1.16f, {0.7f, -0.7f}}};

inline const Move kPunchIn{u"Punch in", {1.0f}, {1.2f}, Pace::Punch};
inline const Move kPunchOut{u"Punch out", {1.28f}, {1.0f}, Pace::Punch};
inline const Move kSwingLeft{u"Swing left", {1.22f, {0.95f, 0}}, {1.1f, {-0.8f, 0}}, Pace::Punch};
inline const Move kSwingRight{u"Swing right", {1.22f, {-0.95f, 0}}, {1.1f, {0.8f, 0}}, Pace::Punch};

}

}
