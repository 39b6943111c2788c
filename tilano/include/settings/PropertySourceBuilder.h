#pragma once

#include "content/AssetFile.h"
#include "core/text/StringEncoded.h"

#include <string>
#include <string_view>
#include <vector>

namespace morvik::tilano {

// Knows where settings lie on the device: in the application's own file, which is also written, and in packages.
// Used under the settings manager's lock.
class PropertySourceBuilder {
public:
    using Documents = std::vector<std::string>;

    static constexpr char16_t FX_PROPERTY_XML_NAME[] = u"FxProps.xml";
    static constexpr char16_t FX_PROPERTY_XML_ASSET_PATH[] = u"xml/FxProps.xml";
    static constexpr std::string_view kEmptyDocument = R"(<?xml version="1.0" encoding="utf-8"?>)";

    // Makes the folder of the application's file.
    PropertySourceBuilder();

    String GetPropertyAssetPath() const { return FX_PROPERTY_XML_ASSET_PATH; }

    // The application's file; empty when the process has no name.
    String GetFlushDataPath() const { return m_flushDataPath; }

    // A file that cannot be read gives an empty document, so that new settings have a place to go.
    Documents GetPropertySources(const String& path) const;
    Documents GetPropertySources(const AssetManagerObject& assetManager, const String& assetPath) const;
    Documents GetPropertySources(const ContextObject& context, const String& apkPath, const String& assetPath) const;

    // Replaces the application's file. False, with the file as it was, when it cannot be written.
    bool Flush(std::string_view document) const;

private:
    String m_flushDataPath;
};

const PropertySourceBuilder& GetPropertySourceBuilder();

}
