/*
 * Holds what the nodes of a rich text tree share: a node lists itself if its type is asked for,
 * and a missing child normalizes to null and adds no layout runs.
 */
#include "text/rich/IRichTextNode.h"

namespace morvik::tilano {

void IRichTextNode::GetItemsInternal(List<RichTextRef>& items, RichTextNodeType::Enum type) const {
    if (GetType() == type) {
        items.push_back(this);
    }
}

RichTextRef IRichTextNode::CallNormalize(const RichTextRef& node, const RichTextVisualAttributes& parent) {
    return node ? node->NormalizeInner(parent) : nullptr;
}

void IRichTextNode::CallGetLayoutRuns(const RichTextRef& node, RichTextLayoutRuns& runs,
                                      const RichTextVisualAttributes& attributes, FontFallbackChain& chain) {
    if (node) {
        node->GetLayoutRunsInternal(runs, attributes, chain);
    }
}

}
