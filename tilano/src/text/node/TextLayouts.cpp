// How a text node asks for layouts, and what it makes of them.

#include "text/Text.h"

#include "text/TextLayoutWorker.h"
#include "text/fonts/FontLibrary.h"

#include "content/LibraryManager.h"
#include "scene/Dirty.h"

#include "core/diagnostics/Trace.h"

#include <unicode/brkiter.h>

namespace morvik::tilano {
namespace {

RectangleF Union(const RectangleF& a, const RectangleF& b) {
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}

RectangleF Grown(const RectangleF& area, RealFloat by) {
    return {area.left - by, area.top - by, area.right + by, area.bottom + by};
}

RectangleF Moved(const RectangleF& area, const Vector2& by) {
    return {area.left + by.x, area.top + by.y, area.right + by.x, area.bottom + by.y};
}

// How far down the text the point lies that is put at y = 0.
RealFloat AnchorShare(int vertAlignment) {
    switch (vertAlignment) {
        case TextVertAlignment::Middle:
            return 0.5f;
        case TextVertAlignment::Bottom:
            return 1;
        default:
            return 0;
    }
}

}

// ---- Asking

void Text::OnStringChanged() {
    // While updates are suspended, a change only leaves a mark, so that a whole series of them
    // ends in one layout. Otherwise the mark is cleared, as the layout queued here takes care of
    // it.
    m_layoutPending = m_suspended;
    if (!m_suspended) {
        TextLayoutWorker::Instance().EnqueueLayout(this);
    }
}

// The flag has to fall before the call to OnStringChanged, which would else just set the mark
// again.
void Text::ResumeStringUpdate() {
    m_suspended = false;
    if (m_layoutPending) {
        OnStringChanged();
    }
}

void Text::LayoutString() {
    TextLayoutWorker::Instance().Layout({
        .node = this,
        .root = m_root,
        .parameters = GetLayoutParameters(),
        .shadowSoftness = ShadowSoftness.Value(),
    });
}

LayoutParameters Text::GetLayoutParameters() const {
    // LineHeight fills both the height and the factor, for LineHeightMode decides which of the two
    // it is. GetFirstLineVerticalAdjustment reads it in the same two ways.
    LayoutParameters parameters{
        .m_size = GetICULayoutSize(),
        .m_multiline = Multiline.Value(),
        .m_lineHeight = LineHeight.Value(),
        .m_horzAlignment = HorzAlignment.Value(),
        .m_vertAlignment = VertAlignment.Value(),
        .m_ellipsis = Ellipsis.Value(),
        .m_fadingDirection = FadingDirection.Value(),
        .m_fadingEdgeStrength = FadingEdgeStrength.Value(),
        .m_labelHeightMode = LabelHeightMode.Value(),
        .m_maxLineCount = MaxLineCount.Value(),
        .m_lineHeightMode = LineHeightMode.Value(),
        .m_lineHeightFactor = LineHeight.Value(),
        .m_mainFont = FindMainFont(),
        .m_mainColor = Color.Value(),
    };
    // A single word is never broken over lines here: it stays on one line and fades out to the
    // right, whatever the node's own fading properties say.
    if (SingleWordFadeOut.Value() && IsOneWordOnly()) {
        parameters.m_fadingDirection = TextFadingDirection::Right;
        parameters.m_fadingEdgeStrength = 1;
        parameters.m_multiline = false;
    }
    if (parameters.m_mainFont) {
        parameters.m_mainFontFace = parameters.m_mainFont->FaceName.Value();
    } else {
        Debug::Trace(TraceLevel::Warning, "Could not find font %s to determine main font face\n", FontID.Value());
    }
    return parameters;
}

// A size of 0 sets the text no limit. So layout, which may leave it no room at all, leaves it some.
SizeF Text::GetICULayoutSize() const {
    // A designed width of 100 with a growth of -100 gives 1, since a plain 0 would lift the limit.
    const auto side = [](RealFloat designed, RealFloat growth) {
        constexpr RealFloat kLeastRoom = 1;
        return designed > 0 ? std::max(designed + growth, kLeastRoom) : designed + growth;
    };
    const Vector3 growth = GetLayoutSizeOffset();
    return {side(Size.Value().width, growth.x), side(Size.Value().height, growth.y)};
}

// The font is looked up anew at each call, so it follows FontID and the current library. It may be
// null, and callers have to check.
Ref<Font> Text::FindMainFont() const {
    return LibraryManager::Instance().GetCurrentFontLibrary()->FindRef(FontID.Value());
}

// The iterator is not kept: none of ICU's objects may outlive the engine's shutdown.
bool Text::IsOneWordOnly() const {
    if (String.Value().empty()) {
        return false;
    }
    UErrorCode status = U_ZERO_ERROR;
    // The iterator keeps a reference to this string, so the string is declared first and outlives
    // it.
    const icu::UnicodeString text(String.Value().Pointer(), String.Value().Length());
    const std::unique_ptr<icu::BreakIterator> words(
        icu::BreakIterator::createWordInstance(icu::Locale::getDefault(), status));
    // On failure there may be no iterator at all, so the status is checked before its first use.
    if (U_FAILURE(status)) {
        Debug::Trace(TraceLevel::Warning, "Unable to init BreakIterator\n");
        return false;
    }
    words->setText(text);
    // The first boundary after 0 is the end of the text only if nothing follows the first word.
    // "Hello" gives 5 of 5, but "Hello you" gives 5 of 9, and "Hello!" gives 5 of 6.
    return words->following(0) == text.length();
}

// ---- Taking the result

void Text::SetLayout(const ListGlyphLayout& layout, const SoftShadow& shadow) {
    m_glyphs = layout.m_glyphs;
    m_layoutSize = layout.m_extents;
    m_rightToLeft = layout.m_rightToLeft;
    // The adjustment is computed from the new glyphs and the new size, so both are stored before
    // it. It also has to be complete before the loop below moves the first glyph.
    const Vector2 adjustment = GetPositionAdjustment();
    for (GlyphInstance& instance : m_glyphs) {
        instance.m_position = instance.m_position + adjustment;
    }
    Font::OrderGlyphs(m_glyphs, m_batches);
    CalcTextRenderRect();
    // The shadow was made for the glyphs where layout had put them, so it moves by the same amount
    // to stay beneath them.
    TakeSoftShadow(shadow, adjustment);
    PostLayout();
    OnLayout(m_layoutSize);
    Dirty::SetDirty();
}

// The layout has made its first line as high as the tallest font in it.
RealFloat Text::GetLineHeightOf(const Font& mainFont) const {
    if (mainFont.IsLayoutInfoValid()) {
        return mainFont.GetLineHeight();
    }
    // Without valid layout info, the tallest font of the first line decides. Having no glyphs, or
    // none with a font, gives 0.
    RealFloat height = 0;
    std::optional<RealFloat> firstBaseline;
    for (const GlyphInstance& glyph : m_glyphs) {
        const RealFloat baseline = glyph.m_position.y + glyph.m_glyph->m_origin.y;
        // The first glyph with a font passes. After baselines of 20 and 20.4, one at 45 is not
        // below 21.4 and so belongs to a later line.
        if (glyph.m_font && baseline < firstBaseline.value_or(baseline) + 1) {  // within a line, rounding may differ
            firstBaseline = baseline;
            height = std::max(height, glyph.m_font->GetLineHeight());
        }
    }
    return height;
}

RealFloat Text::GetFirstLineVerticalAdjustment() const {
    const RealFloat given = LineHeight.Value();
    const Ref<Font> font = FindMainFont();
    if (!font) {
        Debug::Trace(TraceLevel::Warning, "Could not find font %s to determine line vertical adjustment\n",
                     FontID.Value());
    }
    const RealFloat natural = font ? GetLineHeightOf(*font) : given;
    // The result is negative, as it lifts the text by one line. With a natural height of 20, Fixed
    // gives -24 for a LineHeight of 24 and -20 for one of 0, Proportional gives -30 for 1.5, and
    // any other mode -20.
    switch (LineHeightMode.Value()) {
        case TextLineHeightMode::Fixed:
            return given != 0 ? -given : -std::max(natural, 0.0f);
        case TextLineHeightMode::Proportional:
            return -natural * given;
        default:
            return -natural;
    }
}

// In a box of a fixed height, a text of several lines is aligned to that box, which starts a line above y = 0.
Vector2 Text::GetPositionAdjustment() const {
    const RealFloat boxHeight = GetICULayoutSize().height;
    const bool inBox = LabelHeightMode.Value() == TextHeightMode::MaxHeight && boxHeight > 0 && Multiline.Value();
    const RealFloat atTop = GetFirstLineVerticalAdjustment();
    const RealFloat atBottom = inBox ? boxHeight + atTop - m_layoutSize.height : -m_layoutSize.height;
    const RealFloat share = AnchorShare(VertAlignment.Value());
    // The share blends the two ends, and the result is rounded up to a whole number. For a box of
    // 100, a text of 60 and a line of 20, the top is at -20 and the bottom at 20, so Middle gives
    // 0. Outside a box the bottom is at -60, and Middle gives -40.
    return {0, std::ceil(atBottom * share + atTop * (1 - share))};
}

void Text::CalcTextRenderRect() {
    // The union starts from a real glyph, because an empty rectangle would stretch the area to its
    // own corner. The glyphs must already have been moved to their final positions.
    m_glyphArea = m_glyphs.empty() ? RectangleF() : m_glyphs.front().GetArea();
    for (const GlyphInstance& instance : m_glyphs) {
        m_glyphArea = Union(m_glyphArea, instance.GetArea());
        if (instance.m_font && instance.m_font->Underline.Value()) {
            m_glyphArea = Union(m_glyphArea, instance.GetUnderlineArea());
        }
        if (instance.m_font && instance.m_font->Strikeout.Value()) {
            m_glyphArea = Union(m_glyphArea, instance.GetStrikeoutArea());
        }
    }
}

RectangleF Text::GetRenderRect() const {
    if (m_glyphs.empty() || !Shadow.Value()) {
        return m_glyphArea;
    }
    // A soft shadow spreads to all sides before it is moved. Glyphs from 0 to 100 with a softness
    // of 4 and an offset of 3 have a shadow from -1 to 107, and the union covers both.
    const RectangleF shadow = IsShadowSoft() ? Grown(m_glyphArea, ShadowSoftness.Value()) : m_glyphArea;
    const Vector3 offset = GetShadowOffset();
    return Union(m_glyphArea, Moved(shadow, {offset.x, offset.y}));
}

void Text::TakeSoftShadow(const SoftShadow& shadow, const Vector2& adjustment) {
    m_shadowRect = Moved(shadow.area, adjustment);
    // The old texture goes first, so that a layout without shadow pixels does not keep the shadow
    // of the one before.
    m_softShadow = nullptr;
    if (!shadow.pixels.empty()) {
        m_softShadow = Texture::CreateTexture(shadow.width, shadow.height, TextureFormat::Alpha8, shadow.pixels.data(),
                                              shadow.width);
    }
}

}
