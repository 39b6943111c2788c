/*
 * Ties named values to a child node without touching its look: attributes, font chain and runs
 * pass straight through to the child. The tags survive normalizing even if the child does not.
 */
#include "text/rich/RichTextTags.h"

namespace morvik::tilano {

String RichTextTags::ToXML() const {
    String text = u"";
    for (const auto& [name, value] : m_tags) {
        text += Format(u" \"%s\"=\"%s\"", name, value);
    }
    return WrapXML(u"tags", text);
}

bool RichTextTags::Equals(const IRichTextNode* other) const {
    const auto* tags = rich_text_cast<RichTextTags>(other);
    if (!tags || tags->m_tags.size() != m_tags.size() || !ContentEquals(tags->GetChild())) {
        return false;
    }
    // The sizes are known to be equal, so finding each tag with the same value on the other side
    // is enough, in whatever order they are.
    return std::ranges::all_of(m_tags, [&](const auto& tag) {
        const String* value = tags->m_tags.Find(tag.key);
        return value && *value == tag.value;
    });
}

RichTextRef RichTextTags::NormalizeInner(const RichTextVisualAttributes& parent) const {
    const RichTextRef child = CallNormalize(GetChild(), parent);
    if (child == GetChild()) {
        return this;
    }
    return MakeRef<RichTextTags>(child, m_tags);
}

void RichTextTags::GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                                         FontFallbackChain& chain) const {
    CallGetLayoutRuns(GetChild(), runs, attributes, chain);
}

}
