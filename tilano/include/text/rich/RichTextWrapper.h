#pragma once

#include "text/rich/IRichTextNode.h"

namespace morvik::tilano {

// What spans and tags share: they say something about one child, which may be null.
class RichTextWrapper : public IRichTextNode {
public:
    const RichTextRef& GetChild() const { return m_child; }

    // False without a child.
    bool ContentEquals(const IRichTextNode* content) const { return m_child && m_child->Equals(content); }

    void GetItemsInternal(List<RichTextRef>& items, RichTextNodeType::Enum type) const override;
    String GetPlainText() const override;

protected:
    explicit RichTextWrapper(RichTextRef child) : m_child(std::move(child)) {}

    // The child's markup in an element of that name. Each of the attributes has a blank before it.
    String WrapXML(const String& element, const String& attributes) const;

private:
    const RichTextRef m_child;
};

}
