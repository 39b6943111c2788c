/*
 * Lists the file paths under which a face may be stored, by joining the face name with the
 * suffixes of its style and the known extensions. A name with a space is tried as written first
 * and then without spaces.
 */
#include "text/fonts/FontNameGenerator.h"

#include "content/Resource.h"

#include <span>

namespace morvik::tilano {
namespace {

constexpr const char* kExtensions[] = {".ttf", ".otf"};
constexpr const char* kRegularSuffixes[] = {"", "-Regular"};
constexpr const char* kBoldSuffixes[] = {"b", "bd", "-Bold"};
constexpr const char* kItalicSuffixes[] = {"i", "-Italic", "-It"};
constexpr const char* kBoldItalicSuffixes[] = {"z", "bi", "-BoldItalic", "-BoldIt"};

// Indexed by FontFlags.
constexpr std::span<const char* const> kSuffixes[] = {kRegularSuffixes, kBoldSuffixes, kItalicSuffixes,
                                                      kBoldItalicSuffixes};

}

void FontNameGenerator::Generate(List<String>& names) const {
    names.clear();
    // A slash would lead into another directory and a NUL would end the path early, so such a name
    // yields an empty list. The view is given its length of 2 because the NUL would otherwise end
    // it.
    if (m_faceName.View().find_first_of(std::u16string_view(u"/\0", 2)) != std::u16string_view::npos) {
        return;
    }
    List<String> baseNames{m_faceName};
    if (m_faceName.ContainsChar(' ')) {
        baseNames.push_back(m_faceName.Replace(u" ", u""));
    }
    for (const String& baseName : baseNames) {
        // A regular "My Face" gives 2 base names x 2 suffixes x 2 extensions = 8 paths, beginning
        // with "My Face.ttf".
        for (const char* suffix : kSuffixes[m_flags]) {
            for (const char* extension : kExtensions) {
                names.push_back(FontGetPath(baseName + suffix + extension));
            }
        }
    }
}

}
