#include "content/FilenameGenerator.h"

#include "content/LocaleDetector.h"
#include "core/io/Path.h"

namespace morvik::tilano {

void DefaultFilenameGenerator::Initialize(const String& path) {
    m_path = ConvertNativeFilePath(path);
}

void DefaultFilenameGenerator::Generate(List<String>& names) const {
    names = {m_path};
}

void LocaleFilenameGenerator::Initialize(const String& path, const String& language, const String& country,
                                         const String& extension) {
    m_base = GetFilePathLessExtension(ConvertNativeFilePath(path));
    m_language = language;
    m_country = country;
    m_extension = extension;
}

void LocaleFilenameGenerator::Initialize(const String& path) {
    String language;
    String country;
    LocaleDetector::Detect(language, country);
    Initialize(path, language, country, GetFileExtension(path));
}

void LocaleFilenameGenerator::Generate(List<String>& names) const {
    const String withLanguage = m_base + u"." + m_language;
    names = {withLanguage + u"-" + m_country + m_extension, withLanguage + m_extension, m_base + m_extension};
}

}
