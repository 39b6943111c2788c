#pragma once

#include "core/math/RealFloat.h"
#include "core/text/StringEncoded.h"

namespace morvik::tilano {

// The styles that have font files of their own, as a set of bits.
struct FontFlags {
    enum Enum : uint32_t { Regular = 0, Bold = 1, Italic = 2, BoldItalic = Bold | Italic };
    static constexpr size_t kCount = 4;

    static constexpr Enum Of(bool bold, bool italic) {
        return static_cast<Enum>((bold ? Bold : Regular) | (italic ? Italic : Regular));
    }
};

// What a font is asked for by.
struct FontIdAttributes {
    FontIdAttributes() = default;
    FontIdAttributes(String faceName, RealFloat height, bool bold, bool italic, bool underline, bool strikeout)
        : m_bold(bold),
          m_italic(italic),
          m_faceName(std::move(faceName)),
          m_height(height),
          m_underline(underline),
          m_strikeout(strikeout) {}

    FontFlags::Enum GetFlags() const { return FontFlags::Of(m_bold, m_italic); }

    // The same size and lines in another face and style, without a file name.
    FontIdAttributes InFace(const String& faceName, FontFlags::Enum flags) const {
        return {faceName,    m_height,   (flags & FontFlags::Bold) != 0, (flags & FontFlags::Italic) != 0,
                m_underline, m_strikeout};
    }

    // The file name is a hint, and is not compared.
    bool operator==(const FontIdAttributes& other) const {
        return m_height == other.m_height && GetFlags() == other.GetFlags() && m_underline == other.m_underline &&
               m_strikeout == other.m_strikeout && m_faceName.View() == other.m_faceName.View();
    }

    bool m_bold = false;
    bool m_italic = false;
    String m_faceName = u"";
    RealFloat m_height = 0;  // of the em, in pixels
    bool m_underline = false;
    bool m_strikeout = false;
    String m_fileName = u"";  // empty unless known
};

}
