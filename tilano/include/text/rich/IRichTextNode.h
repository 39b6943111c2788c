#pragma once

#include "core/containers/List.h"
#include "core/memory/Ref.h"
#include "text/rich/RichTextVisualAttributes.h"

namespace morvik::tilano {

class FontFallbackChain;
class IRichTextNode;
class RichTextLayoutRuns;

using RichTextRef = Ref<const IRichTextNode>;

struct RichTextNodeType {
    enum Enum : int { String = 1, Image, Sequence, Span, Tags };
};

// A node of a tree of styled text. No node changes once it is shared, so trees share their parts and any thread may
// read them. Nodes are always held by a Ref.
class IRichTextNode : public Referenced {
public:
    virtual RichTextNodeType::Enum GetType() const = 0;

    // Appends the nodes of that type, this one first and then those below it in the order of the text.
    virtual void GetItemsInternal(List<RichTextRef>& items, RichTextNodeType::Enum type) const;

    // Images add nothing to it.
    virtual String GetPlainText() const = 0;

    // For looking at: the text is not escaped.
    virtual String ToXML() const = 0;

    // False for null.
    virtual bool Equals(const IRichTextNode* other) const = 0;

    // The simplest tree that looks the same where `parent` is in force; null when it shows nothing.
    // Start it with default attributes.
    virtual RichTextRef NormalizeInner(const RichTextVisualAttributes& parent) const = 0;

    virtual void GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                                       FontFallbackChain& chain) const = 0;

    // These two pass over a null node.
    static RichTextRef CallNormalize(const RichTextRef& node, const RichTextVisualAttributes& parent);
    static void CallGetLayoutRuns(const RichTextRef& node, RichTextLayoutRuns& runs,
                                  const RichTextVisualAttributes& attributes, FontFallbackChain& chain);
};

// The node as a T; null when it is null or of another type.
template <class T>
const T* rich_text_cast(const IRichTextNode* node) {
    return node && node->GetType() == T::kType ? static_cast<const T*>(node) : nullptr;
}

}
