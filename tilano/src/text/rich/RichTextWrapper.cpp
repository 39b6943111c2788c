/*
 * Hands requests for items, plain text and XML on to one optional child.
 */
#include "text/rich/RichTextWrapper.h"

namespace morvik::tilano {

void RichTextWrapper::GetItemsInternal(List<RichTextRef>& items, RichTextNodeType::Enum type) const {
    IRichTextNode::GetItemsInternal(items, type);
    if (m_child) {
        m_child->GetItemsInternal(items, type);
    }
}

String RichTextWrapper::GetPlainText() const {
    return m_child ? m_child->GetPlainText() : u"";
}

String RichTextWrapper::WrapXML(const String& element, const String& attributes) const {
    if (!m_child) {
        // The attributes come right after the name, so they must bring their own leading blank.
        return Format(u"<%s%s/>", element, attributes);
    }
    return Format(u"<%s%s>%s</%s>", element, attributes, m_child->ToXML(), element);
}

}
