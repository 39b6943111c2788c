#pragma once

#include "core/math/Color.h"
#include "text/fonts/FontIdAttributes.h"

namespace morvik::tilano {

// How a span of text looks. What is left at its default is inherited from the spans around it.
struct RichTextVisualAttributes : FontIdAttributes {
    RichTextVisualAttributes() = default;
    RichTextVisualAttributes(const FontIdAttributes& font, const Color& color)
        : FontIdAttributes(font), m_color(color) {}
    RichTextVisualAttributes(const String& faceName, RealFloat height, const Color& color, bool bold, bool italic,
                             bool underline, bool strikeout)
        : FontIdAttributes(faceName, height, bold, italic, underline, strikeout), m_color(color) {}

    // What holds inside `child` when that lies inside `parent`. Styles add up, and the colour is painted over.
    static RichTextVisualAttributes Embed(const RichTextVisualAttributes& parent,
                                          const RichTextVisualAttributes& child);

    bool operator==(const RichTextVisualAttributes&) const = default;

    Color m_color = Color::None;
};

}
