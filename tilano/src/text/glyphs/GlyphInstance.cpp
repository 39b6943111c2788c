/*
 * Computes the bars drawn under and through a placed glyph, as wide as its advance.
 */
#include "text/glyphs/GlyphInstance.h"

namespace morvik::tilano {
namespace {

// From the pen over the whole advance, so that the bars of neighbours join.
RectangleF BarArea(const GlyphInstance& instance, RealFloat belowBaseline, RealFloat thickness) {
    const Glyph& glyph = *instance.m_glyph;
    // Placing a glyph added its origin to the pen in x and subtracted it in y; this undoes both to
    // get back to the pen and the baseline.
    const RealFloat left = instance.m_position.x - glyph.m_origin.x;
    const RealFloat top = instance.m_position.y + glyph.m_origin.y + belowBaseline;
    return {left, top, left + glyph.m_advance.x, top + thickness};
}

}

RectangleF GlyphInstance::GetUnderlineArea() const {
    const auto em = static_cast<RealFloat>(m_font->Height.Value());
    const RealFloat thickness = m_font->GetUnderlineThickness();
    // Position and thickness are fractions of the font height. With height 20, position -0.1 and
    // thickness 0.05 the bar runs from 1 to 2 below the baseline.
    return BarArea(*this, -(m_font->GetUnderlinePosition() + thickness) * em, thickness * em);
}

RectangleF GlyphInstance::GetStrikeoutArea() const {
    const RealFloat thickness = m_font->GetStrikethroughThickness() * m_font->Height.Value();
    return BarArea(*this, thickness / 2 - m_font->GetStrikethroughPosition(), thickness);
}

}
