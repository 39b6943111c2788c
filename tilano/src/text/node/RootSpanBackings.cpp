/*
 * Each setter builds a new root span from the parts of the old one that it leaves alone, and fires
 * its change only once the span is in place, so that listeners already see the new one.
 */
#include "text/node/RootSpanBackings.h"

#include "text/fonts/FontLibrary.h"
#include "text/rich/RichTextString.h"

#include "content/LibraryManager.h"

namespace morvik::tilano {

void RichTextStringPropertyBacking::Set(const String& text) {
    // Empty text on a root without content is ignored: the child stays null and no change is
    // fired.
    if (m_root->GetChild() || !text.empty()) {
        SetContent(MakeRef<RichTextString>(text));
    }
}

void RichTextStringPropertyBacking::SetContent(const RichTextRef& content) {
    if (m_root->ContentEquals(content)) {
        return;
    }
    m_root = MakeRef<RichTextSpan>(m_root->GetAttributes(), content);
    m_plainText = m_root->GetPlainText();
    FireChange(m_plainText);
}

void RichTextColorPropertyBacking::Set(const Color& color) {
    m_color = color;
    SetAttributes({m_root->GetAttributes(), color});
    FireChange(m_color);
}

void RichTextFontFacePropertyBacking::Set(const String& id) {
    m_id = id;
    m_font = id.empty() ? nullptr : LibraryManager::Instance().GetCurrentFontLibrary()->FindRef(id);
    SetAttributes({m_font ? m_font->GetAttributes() : FontIdAttributes(), m_root->GetAttributes().m_color});
    FireChange(m_id);
}

}
