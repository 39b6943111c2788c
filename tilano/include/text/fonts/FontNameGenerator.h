#pragma once

#include "content/FilenameGenerator.h"
#include "text/fonts/FontIdAttributes.h"

namespace morvik::tilano {

// Proposes the paths under which the system may keep a face: "/system/fonts/OpenSans-Bold.ttf" for "Open Sans" in bold.
// It has none for a name that would lead out of that folder.
class FontNameGenerator final : public FilenameGenerator {
public:
    FontNameGenerator(const String& faceName, FontFlags::Enum flags) : m_faceName(faceName), m_flags(flags) {}

    void Generate(List<String>& names) const override;

private:
    const String m_faceName;
    const FontFlags::Enum m_flags;
};

}
