#pragma once

#include "content/AssetFile.h"
#include "core/containers/List.h"
#include "settings/Style.h"

#include <string_view>

namespace morvik::tilano {

// The styles of one XML document. Above version 0, element names are a style's type and a rule's key:
//
//     <resources version="1"><text name="Title" parent="Body"><textSize>32</textSize></text></resources>
//
// Otherwise every style is for text, and a rule's key is its attribute "name". A parent stands before its heirs.
class StyleSheet final : public Referenced {
public:
    struct Info {
        String project;
        String version;
    };

    // These read the variant of the file for the device's locale, if there is one.
    bool ParseDocument(const String& path);
    bool ParseDocument(const AssetManagerObject& assetManager, const String& path);

    // False for a document that is not well formed or has no "resources".
    bool ParseContent(std::string_view document);

    // In the order of the document.
    const List<Ref<Style>>& GetStyles() const { return m_styles; }
    const Info& GetInfo() const { return m_info; }

private:
    List<Ref<Style>> m_styles;
    Info m_info;
};

}
