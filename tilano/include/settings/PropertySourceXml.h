#pragma once

#include "content/XmlDocument.h"
#include "settings/IPropertySource.h"

namespace morvik::tilano {

// Settings as the children of a document's element "MorvikProperties" or, without one, as its top-level elements.
// Wherever it was read from, it is flushed to the application's own settings file.
class PropertySourceXml final : public IPropertySource {
public:
    // Whether the document declares that it is UTF-8.
    static bool ValidateFormat(std::string_view document);

    // A document that is not well formed counts as one without settings.
    explicit PropertySourceXml(std::string_view document);

    String GetProperty(const String& key) override;
    // Refuses what XML cannot hold: a key that is no name, and a text with a zero character.
    bool SetProperty(const String& key, const String& value) override;
    bool Flush() override;

private:
    XmlElement FindRoot() const;
    XmlElement FindSetting(std::string_view key) const;

    XmlDocument m_document;
    bool m_dirty = false;
};

}
