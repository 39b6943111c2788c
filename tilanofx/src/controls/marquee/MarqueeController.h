#pragma once

#include "controls/FxTextLabel.h"
#include "controls/marquee/MarqueeSettings.h"
#include "scene/properties/InterpolateController.h"

namespace morvik::fx::controls {

// Drives the position of a marquee's text, pass after pass. It is complete when the last one has brought the text home.
// It refers to no label, since the node that holds it may outlive that.
class FxTextLabel::MarqueeController final : public tilano::InterpolateController<Vector3> {
public:
    struct Track {
        RealFloat boxLeft;
        RealFloat boxRight;
        RealFloat textWidth;
        RealFloat homeX;  // where the text shows its beginning
        bool rightToLeft = false;

        // Where the text is just out of sight.
        RealFloat LeftOfBox() const { return boxLeft - textWidth; }
        RealFloat RightOfBox() const { return boxRight; }
        // Where it shows its end.
        RealFloat EndX() const { return rightToLeft ? boxLeft : boxRight - textWidth; }
    };

    // `position` is where the text stands now.
    MarqueeController(const MarqueeSettings& settings, const Track& track, const Vector3& position);

    bool GetValue(RealFloat dt, RealFloat frame, Vector3& position) override;

private:
    void PlanFirstPass();
    void PlanNextPass();
    void StartPass();

    const MarqueeSettings m_settings;
    const Track m_track;
    RealFloat m_restartX = 0;  // where each further pass in one direction begins
    uint32_t m_repeatCount = 0;
    bool m_lastPass = false;
};

}
