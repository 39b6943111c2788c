/*
 * Reads a label's marquee settings from its attributes and puts a default in place of each one
 * that is missing.
 */
#include "controls/marquee/MarqueeSettings.h"

namespace morvik::fx::controls {

MarqueeSettings::MarqueeSettings(const ControlAttributes& attributes)
    : direction(static_cast<Direction>(FindInteger(attributes, kDirection).value_or(RightToLeft))),
      startPosition(static_cast<StartPosition>(FindInteger(attributes, kStartPosition).value_or(WhereItStands))),
      speed(FindReal(attributes, kSpeed).value_or(kDefaultSpeed)),
      delay(static_cast<RealFloat>(FindInteger(attributes, kDelay).value_or(0))),
      repeatLimit(static_cast<uint32_t>(FindInteger(attributes, kRepeatLimit).value_or(0))) {
    // Written as a negation so that NaN, which fails every comparison, gets the default too.
    if (!(speed > 0)) {
        speed = kDefaultSpeed;
    }
}

}
