/*
 * Holds an ordered list of child nodes behind the interface of a single node, so callers handle
 * many pieces of text as one. Its creator fills the list through the constructor or Append; once
 * the node is shared, the list is only read.
 */
#pragma once

#include "text/rich/IRichTextNode.h"

namespace morvik::tilano {

// Nodes one after the other.
class RichTextSequence final : public IRichTextNode {
public:
    static constexpr auto kType = RichTextNodeType::Sequence;

    RichTextSequence() = default;
    explicit RichTextSequence(std::span<const RichTextRef> children);

    // For its creator, before it is shared. Null is left out.
    void Append(const RichTextRef& child);

    const List<RichTextRef>& GetChildren() const { return m_children; }

    void GetItemsInternal(List<RichTextRef>& items, RichTextNodeType::Enum type) const override;
    String GetPlainText() const override;
    RichTextNodeType::Enum GetType() const override { return kType; }
    String ToXML() const override;
    bool Equals(const IRichTextNode* other) const override;
    RichTextRef NormalizeInner(const RichTextVisualAttributes& parent) const override;
    void GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                               FontFallbackChain& chain) const override;

private:
    // Not const, unlike the fields of a string node, because Append extends it. No lock guards it,
    // so appending after sharing would race with readers.
    List<RichTextRef> m_children;
};

}
