#pragma once

#include "text/fallback/FontFallbackBuildInRules.h"
#include "text/fallback/FontsFamilyRecord.h"

namespace morvik::tilano {

// Falls back as a device's two font family lists say. Offered to embedders: the engine uses the built-in rules,
// and so do these unless both lists can be read.
class FontFallbackRules {
public:
    FontFallbackRules(const String& primaryList, const String& fallbackList);

    // Fills in the request's file name, if a list has the face's name.
    bool GetFontFileName(FontIdAttributes& request) const;
    Ref<FontFallbackChain> GetChain(const FontIdAttributes& request) const;

private:
    FontsFamilyRecord m_primary;
    FontsFamilyRecord m_fallback;
    const FontFallbackBuildInRules m_builtIn;
    const bool m_initialized;
};

}
