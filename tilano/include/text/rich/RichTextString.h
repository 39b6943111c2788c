/*
 * A leaf of the text tree: it keeps one string, fixed at construction, and GetPlainText returns it
 * as stored. With nothing to change later, readers need no lock.
 */
#pragma once

#include "text/rich/IRichTextNode.h"

namespace morvik::tilano {

// Plain text. A character that no font has is shown as a white square.
class RichTextString final : public IRichTextNode {
public:
    static constexpr auto kType = RichTextNodeType::String;

    // An empty argument is replaced by the literal, so every empty text is stored alike.
    explicit RichTextString(const String& text) : m_text(text.empty() ? u"" : text) {}

    String GetPlainText() const override { return m_text; }
    RichTextNodeType::Enum GetType() const override { return kType; }
    String ToXML() const override;
    bool Equals(const IRichTextNode* other) const override;
    RichTextRef NormalizeInner(const RichTextVisualAttributes& parent) const override;
    void GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                               FontFallbackChain& chain) const override;

private:
    const String m_text;
};

}
