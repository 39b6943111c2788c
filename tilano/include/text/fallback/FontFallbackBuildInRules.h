#pragma once

#include "text/fallback/FontFallbackChain.h"

#include <array>

namespace morvik::tilano {

// Falls back through the simpler styles of the face, and then through the families that devices keep for other scripts.
class FontFallbackBuildInRules {
public:
    // The names of the families to try in each style, indexed by FontFlags.
    using Families = std::array<List<String>, FontFlags::kCount>;

    FontFallbackBuildInRules();

    Ref<FontFallbackChain> GetChain(const FontIdAttributes& request) const;

private:
    Families m_families;
};

struct BuiltInFontFallbackPlan {
    static void Setup(FontFallbackBuildInRules::Families& families);
};

}
