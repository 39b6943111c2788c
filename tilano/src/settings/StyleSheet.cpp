/*
 * Parses a style sheet, read from a file or an asset, into a list of Style objects. Both
 * ParseDocument overloads load the text and pass it to ParseContent, which reads the sheet's
 * version and project, picks one of two rule formats by the version and builds the styles in
 * document order. That order matters, since a parent is sought only among styles already parsed.
 */
#include "settings/StyleSheet.h"

#include "content/StreamReader.h"
#include "content/XmlDocument.h"
#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {

namespace {

// With KeysInAttributes a rule's key is its name attribute and the style's type is "text". With
// KeysAsElementNames the rule's element name is the key, and the style's element name gives its
// type.
enum class SheetFormat { KeysInAttributes, KeysAsElementNames };

Ref<Style> ParentOf(XmlElement element, const List<Ref<Style>>& earlierStyles) {
    const auto name = element.Attribute("parent");
    if (!name) {
        return DefaultStyle::Instance();
    }
    // A style that names itself or a later style as parent finds no match and gets the default, so
    // parent chains cannot form a loop.
    const auto parent = std::ranges::find(earlierStyles, String(*name).Hash(), &Style::GetId);
    if (parent == earlierStyles.end()) {
        Debug::Trace(TraceLevel::Debug, "[Style Sheet] ParseStyle parent style %s not find\n", *name);
        return DefaultStyle::Instance();
    }
    return *parent;
}

// Null for an element without a name.
Ref<Style> ParseStyle(XmlElement element, SheetFormat format, const List<Ref<Style>>& earlierStyles) {
    const auto name = element.Attribute("name");
    if (!name) {
        return nullptr;
    }
    const bool byElementName = format == SheetFormat::KeysAsElementNames;
    auto style = MakeRef<Style>(*name, ParentOf(element, earlierStyles), byElementName ? element.Name() : "text");
    for (const XmlElement rule : element.Children()) {
        if (const auto key = byElementName ? rule.Name() : rule.Attribute("name")) {
            style->SetValue(String(*key).Hash(), rule.Text());
        }
    }
    return style;
}

}

bool StyleSheet::ParseDocument(const String& path) {
    LocaleFilenameGenerator names;
    names.Initialize(path);
    StreamReader reader;
    if (!reader.ReadFromFile(names)) {
        Debug::Trace(TraceLevel::Debug, "[Style Sheet] StyleSheet has failed to load XML file: %s\n", path);
        return false;
    }
    return ParseContent(reader.GetText());
}

bool StyleSheet::ParseDocument(const AssetManagerObject& assetManager, const String& path) {
    LocaleFilenameGenerator names;
    names.Initialize(path);
    StreamReader reader;
    if (!assetManager || !reader.ReadFromAsset(assetManager, names)) {
        Debug::Trace(TraceLevel::Debug, "[Style Sheet] StyleSheet has failed to load XML file: %s in assetManager=%p\n",
                     path, assetManager.Get());
        return false;
    }
    return ParseContent(reader.GetText());
}

bool StyleSheet::ParseContent(std::string_view document) {
    XmlDocument xml;
    xml.Parse(document);
    const XmlElement resources = xml.Top().Child("resources");
    if (!resources) {
        return false;
    }
    m_info.version = resources.Attribute("version").value_or("");
    m_info.project = resources.Attribute("project").value_or(xml.Top().Child("project").Text());
    const SheetFormat format =
        m_info.version.ToInteger(/*base=*/0) > 0 ? SheetFormat::KeysAsElementNames : SheetFormat::KeysInAttributes;
    for (const XmlElement element : resources.Children()) {
        if (Ref<Style> style = ParseStyle(element, format, m_styles)) {
            // Appended at once so that the next element can name it as parent. Styles from an
            // earlier document stay in the list and can be parents too.
            m_styles.push_back(std::move(style));
        }
    }
    return true;
}

}
