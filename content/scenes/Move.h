#pragma once

#include "core/math/Vector2.h"
#include "core/text/StringEncoded.h"

namespace morvik::content {

// What is seen of a photo.
struct Shot {
    float nearness = 0;  // from 0, all that the theme's window can show, to 1, the least that it should
    Vector2 aim;         // from (-1, -1), the top left, to (1, 1) of the room that this leaves: no edge can show

    bool operator==(const Shot&) const = default;
};

enum class Pace {
    Glide,  // sets off at speed, under the transition, and comes softly to rest
    Punch,  // most of the way within the beat that the cut falls on, then on slowly
};

// How the view travels over a photo. Each move of a theme becomes one segment.
struct Move {
    String name;
    Shot from;
    Shot to;
    Pace pace = Pace::Glide;

    bool IsStill() const { return from == to; }
};

namespace moves {

inline const Move kStill{u"Still"};

inline const Move kZoomIn{u"Zoom in", {0}, {1}};
inline const Move kZoomOut{u"Zoom out", {1}, {0}};
inline const Move kInToTopLeft{u"In to top left", {0, {-0.7f, -0.6f}}, {1, {-0.7f, -0.6f}}};
inline const Move kInToRight{u"In to right", {0, {0.8f, -0.1f}}, {1, {0.8f, -0.1f}}};
inline const Move kOutFromLeft{u"Out from left", {1, {-0.8f, 0}}, {0, {-0.8f, 0}}};
inline const Move kOutFromTopRight{u"Out from top right", {1, {0.7f, -0.6f}}, {0, {0.7f, -0.6f}}};

inline const Move kPanLeft{u"Pan left", {1, {0.95f, 0}}, {1, {-0.95f, 0}}};
inline const Move kPanRight{u"Pan right", {1, {-0.95f, 0}}, {1, {0.95f, 0}}};
inline const Move kTiltUp{u"Tilt up", {1, {0, 0.9f}}, {1, {0, -0.95f}}};
inline const Move kTiltDown{u"Tilt down", {1, {0, -0.95f}}, {1, {0, 0.7f}}};
inline const Move kClimb{u"Climb", {0.5f, {-0.9f, 0.8f}}, {1, {0.7f, -0.7f}}};

inline const Move kPunchIn{u"Punch in", {0}, {1}, Pace::Punch};
inline const Move kPunchOut{u"Punch out", {1}, {0}, Pace::Punch};
inline const Move kSwingLeft{u"Swing left", {1, {0.95f, 0}}, {0.8f, {-0.8f, 0}}, Pace::Punch};
inline const Move kSwingRight{u"Swing right", {1, {-0.95f, 0}}, {0.8f, {0.8f, 0}}, Pace::Punch};

}

}
