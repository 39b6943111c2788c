/*
 * Moves a text horizontally in passes, each an interpolation from m_from to m_to. The constructor
 * plans the first pass; whenever one completes, GetValue plans the next and restarts the clock,
 * until the last pass is done.
 */
#include "controls/marquee/MarqueeController.h"

#include "core/diagnostics/Trace.h"
#include "scene/Dirty.h"

#include <cmath>

namespace morvik::fx::controls {

FxTextLabel::MarqueeController::MarqueeController(const MarqueeSettings& settings, const Track& track,
                                                  const Vector3& position)
    : InterpolateController(position, position, /*duration=*/0, settings.delay), m_settings(settings), m_track(track) {
    PlanFirstPass();
    StartPass();
}

bool FxTextLabel::MarqueeController::GetValue(RealFloat dt, RealFloat frame, Vector3& position) {
    Debug::Trace(TraceLevel::Info, "MarqueeController::GetValue %f\n", frame);
    const bool moved = InterpolateController::GetValue(dt, frame, position);
    if (m_complete && !m_lastPass) {
        PlanNextPass();
        StartPass();
    }
    // Each frame must ask for the next while a pass is under way. After the last pass the requests
    // stop.
    if (!m_complete) {
        tilano::Dirty::SetDirty();
    }
    return moved;
}

void FxTextLabel::MarqueeController::PlanFirstPass() {
    const bool toTheRight = m_track.rightToLeft || m_settings.direction == MarqueeSettings::LeftToRight;
    m_restartX = toTheRight ? m_track.LeftOfBox() : m_track.RightOfBox();
    m_to.x = toTheRight ? m_track.RightOfBox() : m_track.LeftOfBox();

    const bool turnsBack = m_settings.direction == MarqueeSettings::BackAndForth;
    // From where it stands, the text only turns back at its end; otherwise it crosses the whole
    // box from one hidden side to the other.
    if (turnsBack && m_settings.startPosition == MarqueeSettings::WhereItStands) {
        m_to.x = m_track.EndX();
    } else if (turnsBack || m_settings.startPosition == MarqueeSettings::OutsideTheBox) {
        m_from.x = m_restartX;
    }
}

void FxTextLabel::MarqueeController::PlanNextPass() {
    if (m_settings.direction == MarqueeSettings::BackAndForth) {
        std::swap(m_from, m_to);
    } else {
        m_from.x = m_restartX;
    }
    // A limit of 2 gives two passes and then a last one that ends at home. A limit of 0 never
    // ends.
    m_lastPass = m_settings.repeatLimit != 0 && ++m_repeatCount >= m_settings.repeatLimit;
    if (m_lastPass) {
        m_to.x = m_track.homeX;
    }
}

void FxTextLabel::MarqueeController::StartPass() {
    // Speed stays the same over passes of unequal length: from 100 to -300 at a speed of 50, the
    // duration is 8.
    m_duration = std::abs(m_to.x - m_from.x) / m_settings.speed;
    m_elapsed = 0;
    m_complete = false;
}

}
