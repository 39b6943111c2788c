#pragma once

#include "core/containers/List.h"
#include "core/text/StringEncoded.h"

namespace morvik::tilano {

// Proposes the names under which a resource may be found.
class FilenameGenerator {
public:
    virtual ~FilenameGenerator() = default;

    // Replaces the list's content by the names, the most wanted first.
    virtual void Generate(List<String>& names) const = 0;
};

// Proposes the path alone.
class DefaultFilenameGenerator final : public FilenameGenerator {
public:
    void Initialize(const String& path);
    void Generate(List<String>& names) const override;

private:
    String m_path;
};

// Proposes styles.en-US.xml, then styles.en.xml, then styles.xml.
class LocaleFilenameGenerator final : public FilenameGenerator {
public:
    // The extension has its dot.
    void Initialize(const String& path, const String& language, const String& country, const String& extension);

    // For the device's locale and the path's own extension.
    void Initialize(const String& path);

    void Generate(List<String>& names) const override;

private:
    String m_base;
    String m_language;
    String m_country;
    String m_extension;
};

}
