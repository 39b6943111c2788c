/*
 * Builds fallback chains and finds font files from two parsed family lists, or, if either list
 * fails to load, builds chains from the built-in rules and finds no files.
 */
#include "text/fallback/FontFallbackRules.h"

namespace morvik::tilano {
namespace {

FontIdAttributes MakeCandidate(const FontIdAttributes& request, const FamilyFileStyle& style) {
    FontIdAttributes candidate = request.InFace(style.name, style.flags);
    candidate.m_fileName = style.fileName;
    return candidate;
}

}

// Fills both lists while initializing m_initialized, so they must be declared before it.
FontFallbackRules::FontFallbackRules(const String& primaryList, const String& fallbackList)
    : m_initialized(m_primary.Initiate(primaryList) && m_fallback.Initiate(fallbackList)) {}

bool FontFallbackRules::GetFontFileName(FontIdAttributes& request) const {
    return m_initialized && (m_primary.FindFontFile(request) || m_fallback.FindFontFile(request));
}

Ref<FontFallbackChain> FontFallbackRules::GetChain(const FontIdAttributes& request) const {
    if (!m_initialized) {
        return m_builtIn.GetChain(request);
    }
    // Not null here, because a successful parse leaves at least one record, and the records it
    // keeps have a style.
    List<FontIdAttributes> candidates{MakeCandidate(request, *m_primary.GetFitesetFont(request))};
    for (const FamilyFileStyle* style : m_fallback.GetFitesetFontList(request)) {
        candidates.push_back(MakeCandidate(request, *style));
    }
    return MakeRef<FontFallbackChainImplementation>(std::move(candidates));
}

}
