/*
 * Turns a list of candidate faces into fonts on demand and finds the first font that has a glyph
 * for a character. Both getters go through ResolveUpTo, which advances m_nextCandidate and appends
 * what it finds to m_fonts. A chain therefore tries a candidate at most once and leaves later ones
 * alone until a character needs them.
 */
#include "text/fallback/FontFallbackChain.h"

#include "text/fonts/FontLibrary.h"

#include "content/LibraryManager.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Mutex.h"

#include <algorithm>

namespace morvik::tilano {
namespace {

// Once for each, however many texts ask for it.
void TraceMissingFace(const String& name) {
    static Mutex& lock = *new Mutex;
    static List<String>& traced = *new List<String>{u""};  // a text may do without
    {
        const AutoLock guard(lock);
        if (traced.Contains(name)) {
            return;
        }
        traced.push_back(name);
    }
    // Written after the lock is released, so that slow output does not hold up other threads.
    Debug::Trace(TraceLevel::Warning, "Unable to find font %s, another one takes its place\n", name);
}

}

Ref<Font> FontFallbackChainImplementation::GetPrimaryFont() {
    return ResolveUpTo(0) ? m_fonts.front() : nullptr;
}

Ref<Font> FontFallbackChainImplementation::GetFontForCharacter(CodePoint character) {
    // Counts found fonts, not candidates, so a candidate that yields no font leaves no gap.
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
        // Locked, so that no reload writes the fonts meanwhile.
        const FontLibrary::Reference library = LibraryManager::Instance().GetCurrentFontLibrary();
        const FontIdAttributes& candidate = m_candidates[m_nextCandidate++];
        // The first are the styles of the face that was asked for.
        const String& wanted = m_candidates.front().m_faceName;
        // Reached a different face while the fonts found so far all lack valid layout info.
        if (candidate.m_faceName != wanted && !m_fonts.empty() &&
            std::ranges::none_of(m_fonts, &Font::IsLayoutInfoValid)) {
            TraceMissingFace(wanted);
        }
        if (Ref<Font> font = library->FindFont(candidate)) {
            m_fonts.push_back(std::move(font));
        }
    }
    return index < m_fonts.size();
}

}
