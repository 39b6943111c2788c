#pragma once

#include "object/ControlAttributes.h"

namespace morvik::fx::controls {

// What a scene file says about how a label's marquee scrolls.
struct MarqueeSettings {
    // A text that reads from right to left always moves to the right, so that one can read on.
    enum Direction : int { RightToLeft = 1, LeftToRight, BackAndForth };
    enum StartPosition : int { WhereItStands = 1, OutsideTheBox };

    static constexpr String kDirection = u"Direction";
    static constexpr String kStartPosition = u"StartPosition";
    static constexpr String kSpeed = u"Speed";
    static constexpr String kDelay = u"Delay";
    static constexpr String kRepeatLimit = u"Repeat Limit";

    static constexpr RealFloat kDefaultSpeed = 30;

    explicit MarqueeSettings(const ControlAttributes& attributes);

    Direction direction;
    StartPosition startPosition;
    RealFloat speed;       // in the text's units a second; always above 0
    RealFloat delay;       // whole seconds before the first pass
    uint32_t repeatLimit;  // how many passes until the text goes home; 0 for no end
};

}
