#pragma once

#include "text/glyphs/GlyphInstance.h"

namespace morvik::tilano {

// Takes what a layout produces.
class IGlyphLayout {
public:
    virtual void Add(GlyphInstance instance) = 0;
    virtual void SetExtents(const SizeF& extents) = 0;
    virtual void SetRightToLeft(bool rightToLeft) = 0;
    virtual ~IGlyphLayout() = default;
};

// A text that is laid out. Filled on the layout thread, and only read afterwards.
class ListGlyphLayout final : public Referenced, public IGlyphLayout {
public:
    explicit ListGlyphLayout(size_t expectedGlyphs = 0) { m_glyphs.reserve(expectedGlyphs); }

    static const ListGlyphLayout& Empty();

    void Add(GlyphInstance instance) override { m_glyphs.push_back(std::move(instance)); }
    void SetExtents(const SizeF& extents) override { m_extents = extents; }
    void SetRightToLeft(bool rightToLeft) override { m_rightToLeft = rightToLeft; }

    List<GlyphInstance> m_glyphs;
    SizeF m_extents;             // the widest line, and the heights of all
    bool m_rightToLeft = false;  // the first paragraph
};

}
