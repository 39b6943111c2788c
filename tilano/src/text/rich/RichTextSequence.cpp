/*
 * Keeps rich text nodes in a row. Null children are dropped on entry, so the loops over them need
 * no check. Plain text, XML and layout runs are those of the children in order. Normalizing
 * flattens nested sequences and joins neighbours, and Equals goes child by child, so the same text
 * split in another way is equal only after that.
 */
#include "text/rich/RichTextSequence.h"

#include "text/rich/RichTextSpan.h"
#include "text/rich/RichTextString.h"

namespace morvik::tilano {
namespace {

// The one node that stands for two normal neighbours; null when there is none.
RichTextRef Join(const RichTextRef& left, const RichTextRef& right, const RichTextVisualAttributes& parent) {
    if (rich_text_cast<RichTextString>(left) && rich_text_cast<RichTextString>(right)) {
        return MakeRef<RichTextString>(left->GetPlainText() + right->GetPlainText());
    }
    const auto* first = rich_text_cast<RichTextSpan>(left);
    const auto* second = rich_text_cast<RichTextSpan>(right);
    if (!first || !first->Combinable(second)) {
        return nullptr;
    }
    // The joined children are normalized once more, so that strings meeting at the seam merge too:
    // bold "ab" and bold "cd" become one bold "abcd".
    const auto children = MakeRef<RichTextSequence>(std::array{first->GetChild(), second->GetChild()});
    return MakeRef<RichTextSpan>(first->GetAttributes(), children->NormalizeInner(parent));
}

void AppendNormalized(List<RichTextRef>& output, const RichTextRef& node, const RichTextVisualAttributes& parent) {
    const RichTextRef normal = node->NormalizeInner(parent);
    if (!normal) {
        return;
    }
    // A span that loses its last style may turn out to be a sequence. Adding its children one by
    // one keeps sequences out of the output, and lets the first child join the node before it.
    if (const auto* sequence = rich_text_cast<RichTextSequence>(normal)) {
        for (const RichTextRef& child : sequence->GetChildren()) {
            AppendNormalized(output, child, parent);
        }
    } else if (const RichTextRef joined = output.empty() ? nullptr : Join(output.back(), normal, parent)) {
        output.back() = joined;
    } else {
        output.push_back(normal);
    }
}

String Concatenate(const List<RichTextRef>& nodes, String (IRichTextNode::*textOf)() const) {
    String text = u"";
    for (const IRichTextNode* node : nodes) {
        text += (node->*textOf)();
    }
    return text;
}

}

RichTextSequence::RichTextSequence(std::span<const RichTextRef> children) {
    for (const RichTextRef& child : children) {
        Append(child);
    }
}

void RichTextSequence::Append(const RichTextRef& child) {
    if (child) {
        m_children.push_back(child);
    }
}

void RichTextSequence::GetItemsInternal(List<RichTextRef>& items, RichTextNodeType::Enum type) const {
    // The sequence itself comes before its children, and they follow depth first, in the order of
    // the text.
    IRichTextNode::GetItemsInternal(items, type);
    for (const RichTextRef& child : m_children) {
        child->GetItemsInternal(items, type);
    }
}

String RichTextSequence::GetPlainText() const {
    return Concatenate(m_children, &IRichTextNode::GetPlainText);
}

String RichTextSequence::ToXML() const {
    return Concatenate(m_children, &IRichTextNode::ToXML);
}

bool RichTextSequence::Equals(const IRichTextNode* other) const {
    const auto* sequence = rich_text_cast<RichTextSequence>(other);
    return sequence && std::ranges::equal(m_children, sequence->m_children, &IRichTextNode::Equals);
}

RichTextRef RichTextSequence::NormalizeInner(const RichTextVisualAttributes& parent) const {
    List<RichTextRef> output;
    for (const RichTextRef& child : m_children) {
        AppendNormalized(output, child, parent);
    }
    // The strings "a" and "" and a nested sequence of "b" and bold "c" leave two nodes, "ab" and
    // bold "c". A single node left over needs no sequence around it, and none at all gives null.
    if (output.size() > 1) {
        return MakeRef<RichTextSequence>(output);
    }
    return output.empty() ? nullptr : output.front();
}

void RichTextSequence::GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                                             FontFallbackChain& chain) const {
    for (const RichTextRef& child : m_children) {
        child->GetLayoutRunsInternal(runs, attributes, chain);
    }
}

}
