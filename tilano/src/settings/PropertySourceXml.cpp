/*
 * Keeps one property document as an editable XML tree and reads and writes settings by element
 * name, under the MorvikProperties root or, without one, at the top level. SetProperty changes the
 * tree alone; Flush prints all of it through the shared PropertySourceBuilder.
 */
#include "settings/PropertySourceXml.h"

#include "core/diagnostics/Trace.h"
#include "settings/PropertySourceBuilder.h"

namespace morvik::tilano {

using namespace std::string_view_literals;

bool PropertySourceXml::ValidateFormat(std::string_view document) {
    if (document.starts_with("\xFE\xFF") || document.starts_with("\xFF\xFE")) {
        Debug::Trace(TraceLevel::Warning, "[PropertySourceXml] UTF16 is unsupported\n");
        return false;
    }
    // The sv suffix keeps the leading NULs. As a plain literal this would be an empty prefix,
    // which every document starts with.
    if (document.starts_with("\0\0\xFE\xFF"sv)) {
        Debug::Trace(TraceLevel::Warning, "[PropertySourceXml] UTF32 is unsupported\n");
        return false;
    }
    return StringUTF8(document.substr(0, document.find('\0'))).ContainsCaseless(R"(encoding="utf-8")");
}

PropertySourceXml::PropertySourceXml(std::string_view document) {
    // Without a declaration, the file that a later Flush writes would never be read again.
    if (!m_document.Parse(document, XmlDocument::Use::Rewrite)) {
        m_document.Parse(PropertySourceBuilder::kEmptyDocument, XmlDocument::Use::Rewrite);
    }
}

String PropertySourceXml::GetProperty(const String& key) {
    return FindSetting(key.ToStdString()).Text();
}

bool PropertySourceXml::SetProperty(const String& key, const String& value) {
    const std::string name = key.ToStdString();
    // Refused before the tree is touched, so PropertyManager can offer the pair to its next
    // source.
    if (!XmlDocument::IsName(name) || value.ContainsChar(0)) {
        return false;
    }
    if (const XmlElement setting = FindSetting(name)) {
        m_document.SetText(setting, value.ToStdString());
    } else if (const XmlElement root = FindRoot()) {
        m_document.PrependElement(root, name, value.ToStdString());
    } else {
        m_document.AppendElement(m_document.Top(), name, value.ToStdString());
    }
    m_dirty = true;
    return true;
}

bool PropertySourceXml::Flush() {
    if (m_dirty && GetPropertySourceBuilder().Flush(m_document.Print())) {
        m_dirty = false;
    }
    // True also when there was nothing to write; a failed write stays marked for the next call.
    return !m_dirty;
}

XmlElement PropertySourceXml::FindRoot() const {
    return m_document.Top().Child("MorvikProperties");
}

XmlElement PropertySourceXml::FindSetting(std::string_view key) const {
    const XmlElement root = FindRoot();
    return (root ? root : m_document.Top()).Child(key);
}

}
