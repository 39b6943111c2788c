/*
 * Places a texture in rich text as a node of its own. The pixels are hashed once, on construction,
 * and Equals goes by that hash. Without a texture, the node normalizes to null and adds no run.
 * For layout it takes its measures from the chain's primary font and hands them over with the
 * texture.
 */
#include "text/rich/RichTextImage.h"

#include "text/fallback/FontFallbackChain.h"
#include "text/rich/RichTextLayoutRuns.h"

#include "core/text/NameHash.h"

namespace morvik::tilano {
namespace {

std::optional<uint32_t> HashPixels(const Texture* texture) {
    if (!texture || texture->Pixels.Value().empty()) {
        // No pixels means no hash, so that two empty textures do not pass for equal.
        return std::nullopt;
    }
    const Binary& pixels = texture->Pixels.Value();
    return NameHash(std::string_view(reinterpret_cast<const char*>(pixels.data()), pixels.size()));
}

}

RichTextImage::RichTextImage(const Ref<Texture>& texture, RichTextImageVerticalAlignment::Enum alignment)
    : m_texture(texture),
      m_original(texture ? texture->Clone() : nullptr),
      m_alignment(alignment),
      m_hashCode(HashPixels(texture)) {}

String RichTextImage::ToXML() const {
    return u"<image/>";
}

bool RichTextImage::Equals(const IRichTextNode* other) const {
    const auto* image = rich_text_cast<RichTextImage>(other);
    if (!image || image->m_alignment != m_alignment) {
        return false;
    }
    // Two textures with the same pixels are equal by hash. If either hash is missing, both nodes
    // must share one texture.
    return m_hashCode && image->m_hashCode ? m_hashCode == image->m_hashCode : m_texture == image->m_texture;
}

RichTextRef RichTextImage::NormalizeInner(const RichTextVisualAttributes&) const {
    return m_texture ? this : nullptr;
}

void RichTextImage::GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes&,
                                          FontFallbackChain& chain) const {
    if (!m_texture) {
        return;
    }
    const Ref<Font> font = chain.GetPrimaryFont();
    const RealFloat descent = font ? font->GetDescent() : 0;
    const RealFloat leading = font ? font->GetLineHeight() - (font->GetAscent() + descent) : 0;
    const bool lowered = m_alignment == RichTextImageVerticalAlignment::Baseline;
    // With a line height of 24, an ascent of 18 and a descent of 4, the leading is 2. Baseline
    // then passes -4 and 4, any other alignment 0 and 4.
    runs.AppendImage(m_texture, lowered ? -descent : 0, std::max(leading, descent));
}

}
