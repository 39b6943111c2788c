#pragma once

#include "text/fonts/Font.h"

namespace morvik::tilano {

// The fonts that may show a text, the most wanted first. Belongs to one thread.
class FontFallbackChain : public Referenced {
public:
    // Both are null when there is none.
    virtual Ref<Font> GetPrimaryFont() = 0;
    virtual Ref<Font> GetFontForCharacter(CodePoint character) = 0;
};

// Looks each candidate up in the current font library once, and only when those before it did not do.
class FontFallbackChainImplementation final : public FontFallbackChain {
public:
    explicit FontFallbackChainImplementation(List<FontIdAttributes> candidates = {})
        : m_candidates(std::move(candidates)) {}

    Ref<Font> GetPrimaryFont() override;
    Ref<Font> GetFontForCharacter(CodePoint character) override;

private:
    // False when the candidates are used up first.
    bool ResolveUpTo(size_t index);

    const List<FontIdAttributes> m_candidates;
    size_t m_nextCandidate = 0;
    List<Ref<Font>> m_fonts;
};

}
