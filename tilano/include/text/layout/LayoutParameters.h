#pragma once

#include "core/math/Color.h"
#include "core/math/Size.h"
#include "text/fonts/Font.h"

namespace morvik::tilano {

// Content files and Java hold the numbers of all these enumerations.

// Which point of each line lies at x = 0.
struct TextHorzAlignment {
    enum Enum : int { Left, Center, Right };
};

// Which point of the text lies at y = 0: its first baseline, its middle or its last baseline.
struct TextVertAlignment {
    enum Enum : int { Top, Middle, Bottom };
};

// How the last line ends when there is more than fits.
struct TextEllipsis {
    enum Enum : int { CutCharacter, Character, CutWord, Word };
};

// Which edge of such a line fades out. In one that reads from right to left, Left and Right change places.
struct TextFadingDirection {
    enum Enum : int { None, Left, Right, Top, Bottom };
};

// What limits the number of lines.
struct TextHeightMode {
    enum Enum : int { Unlimited, MaxHeight, MaxLineCount };
};

// With any other number, lines have no height.
struct TextLineHeightMode {
    enum Enum : int { Fixed = 1, Proportional = 2 };
};

// How a text is to be laid out. Lengths are in pixels, and a limit that is not positive is none.
struct LayoutParameters {
    SizeF m_size;
    bool m_multiline = false;
    RealFloat m_lineHeight = 0;  // 0 for the font's own
    int m_horzAlignment = TextHorzAlignment::Left;
    int m_vertAlignment = TextVertAlignment::Top;  // left to the text node
    int m_ellipsis = TextEllipsis::CutCharacter;
    int m_fadingDirection = TextFadingDirection::None;
    RealFloat m_fadingEdgeStrength = 1;
    int m_labelHeightMode = TextHeightMode::MaxHeight;
    int m_maxLineCount = 0;
    int m_lineHeightMode = TextLineHeightMode::Fixed;
    RealFloat m_lineHeightFactor = 1;
    String m_mainFontFace = u"";  // lines are spaced as in this face, whatever fonts they hold
    Ref<Font> m_mainFont;         // for tabs, white space that no font has, and an ellipsis in an image's place
    Color m_mainColor = Color::White;
};

}
