#include "text/fallback/FontFallbackChain.h"

#include "text/fonts/FontLibrary.h"

#include "content/LibraryManager.h"

namespace morvik::tilano {

Ref<Font> FontFallbackChainImplementation::GetPrimaryFont() {
    return ResolveUpTo(0) ? m_fonts.front() : nullptr;
}

Ref<Font> FontFallbackChainImplementation::GetFontForCharacter(CodePoint character) {
    for (size_t index = 0; ResolveUpTo(index); ++index) {
        const Ref<Font>& font = m_fonts[index];
        const GlyphIndex glyph = LibraryManager::Instance().GetCurrentFontLibrary()->GetGlyphIndex(character, font);
        if (glyph != kMissingGlyph && glyph != kNoGlyph) {
            return font;
        }
    }
    return nullptr;
}

bool FontFallbackChainImplementation::ResolveUpTo(size_t index) {
    while (m_fonts.size() <= index && m_nextCandidate < m_candidates.size()) {
        const FontIdAttributes& candidate = m_candidates[m_nextCandidate++];
        if (Ref<Font> font = LibraryManager::Instance().GetCurrentFontLibrary()->FindFont(candidate)) {
            m_fonts.push_back(std::move(font));
        }
    }
    return index < m_fonts.size();
}

}
