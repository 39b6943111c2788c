#pragma once

#include "core/diagnostics/MemoryTracer.h"
#include "text/rich/RichTextWrapper.h"

namespace morvik::tilano {

// Gives its child a look.
class RichTextSpan final : public RichTextWrapper, public ITraceable {
public:
    static constexpr auto kType = RichTextNodeType::Span;

    RichTextSpan(const RichTextVisualAttributes& attributes, RichTextRef child)
        : RichTextWrapper(std::move(child)), m_attributes(attributes) {}

    // What lies around the outermost span: no colour, so that what is behind a clear text shows, and no font.
    static const RichTextVisualAttributes& GetDefaultLayoutAttributes();

    const RichTextVisualAttributes& GetAttributes() const { return m_attributes; }

    // Whether one span could hold the children of both. False for null.
    bool Combinable(const RichTextSpan* other) const { return other && other->m_attributes == m_attributes; }

    // Chooses a font for each character, which may open font files.
    Ref<RichTextLayoutRuns> GetLayoutRuns() const;

    RichTextNodeType::Enum GetType() const override { return kType; }
    String ToXML() const override;
    bool Equals(const IRichTextNode* other) const override;
    RichTextRef NormalizeInner(const RichTextVisualAttributes& parent) const override;
    void GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                               FontFallbackChain& chain) const override;
    void Emit(MemoryTracer* tracer) override;

private:
    const RichTextVisualAttributes m_attributes;
};

}
