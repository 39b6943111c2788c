#pragma once

#include "core/containers/Map.h"
#include "text/rich/RichTextWrapper.h"

namespace morvik::tilano {

// Attaches named values to its child, which looks none the different for them.
class RichTextTags final : public RichTextWrapper {
public:
    using TagMap = Map<String, String>;

    static constexpr auto kType = RichTextNodeType::Tags;

    // Its value is the target of a link.
    static constexpr char16_t UrlTagName[] = u"URL";

    explicit RichTextTags(RichTextRef child, TagMap tags = {})
        : RichTextWrapper(std::move(child)), m_tags(std::move(tags)) {}

    // For its creator, before it is shared.
    void SetTag(const String& name, const String& value) { m_tags.SetAt(name, value); }

    const TagMap& GetTags() const { return m_tags; }

    RichTextNodeType::Enum GetType() const override { return kType; }
    String ToXML() const override;
    bool Equals(const IRichTextNode* other) const override;
    RichTextRef NormalizeInner(const RichTextVisualAttributes& parent) const override;
    void GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                               FontFallbackChain& chain) const override;

private:
    TagMap m_tags;
};

}
