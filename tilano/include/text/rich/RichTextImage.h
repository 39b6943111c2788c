#pragma once

#include "graphics/Texture.h"
#include "text/rich/IRichTextNode.h"

#include <optional>

namespace morvik::tilano {

// With Bottom a picture stands on the baseline; with Baseline it is lowered to the bottom of the line.
struct RichTextImageVerticalAlignment {
    enum Enum : int { Bottom, Baseline };
};

// A picture that takes the place of a character. Two are equal when their textures had the same pixels when the
// nodes were made, or are the same texture.
class RichTextImage final : public IRichTextNode {
public:
    static constexpr auto kType = RichTextNodeType::Image;

    RichTextImage(const Ref<Texture>& texture, RichTextImageVerticalAlignment::Enum alignment);

    const Ref<Texture>& GetTexture() const { return m_texture; }
    // The picture as it was given, for any thread to read. The texture may be changed, and loses its pixels when it is
    // first drawn.
    const Ref<Texture>& GetOriginal() const { return m_original; }
    RichTextImageVerticalAlignment::Enum GetVerticalAlignment() const { return m_alignment; }

    String GetPlainText() const override { return u""; }
    RichTextNodeType::Enum GetType() const override { return kType; }
    String ToXML() const override;
    bool Equals(const IRichTextNode* other) const override;
    RichTextRef NormalizeInner(const RichTextVisualAttributes& parent) const override;
    void GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                               FontFallbackChain& chain) const override;

private:
    const Ref<Texture> m_texture;
    const Ref<Texture> m_original;
    const RichTextImageVerticalAlignment::Enum m_alignment;
    const std::optional<uint32_t> m_hashCode;  // none without pixels
};

}
