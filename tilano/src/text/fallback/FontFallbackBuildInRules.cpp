/*
 * Builds a fallback chain from a fixed table of family names, putting the requested face ahead of
 * the table's families within each style that applies.
 */
#include "text/fallback/FontFallbackBuildInRules.h"

namespace morvik::tilano {

void BuiltInFontFallbackPlan::Setup(FontFallbackBuildInRules::Families& families) {
    families[FontFlags::Regular] = {u"ucsh00d_c",       u"gcsh00d-hkscs", u"ARDJ-KK",           u"DroidSansArabic",
                                    u"DroidSansHebrew", u"DroidSansThai", u"DroidSansJapanese", u"DroidSansFallback"};
}

FontFallbackBuildInRules::FontFallbackBuildInRules() {
    BuiltInFontFallbackPlan::Setup(m_families);
}

Ref<FontFallbackChain> FontFallbackBuildInRules::GetChain(const FontIdAttributes& request) const {
    List<FontIdAttributes> candidates;
    for (const auto style : {FontFlags::BoldItalic, FontFlags::Bold, FontFlags::Italic, FontFlags::Regular}) {
        // A style applies when the request has all of its bits, so bold without italic skips both
        // italic styles and leaves the plainer ones as later choices.
        if ((request.GetFlags() & style) != style) {
            continue;
        }
        candidates.push_back(request.InFace(request.m_faceName, style));
        for (const String& family : m_families[style]) {
            candidates.push_back(request.InFace(family, style));
        }
    }
    return MakeRef<FontFallbackChainImplementation>(std::move(candidates));
}

}
