#pragma once

#include "text/fallback/FontFallbackBuildInRules.h"

namespace morvik::tilano {

// The fallback rules that are in force: the built-in ones, which name faces and leave finding their files to the fonts.
// May be used from any thread.
class FontFallback {
public:
    static FontFallback& Instance();

    Ref<FontFallbackChain> GetChain(const FontIdAttributes& request) const { return m_rules.GetChain(request); }

private:
    const FontFallbackBuildInRules m_rules;
};

}
