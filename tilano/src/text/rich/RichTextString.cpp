/*
 * Holds plain text and finds a font for each of its characters. Layout walks the text by code
 * points, asks the chain for a font and appends to the runs, where neighbours of the same font and
 * color merge. An empty string normalizes to null.
 */
#include "text/rich/RichTextString.h"

#include "text/fallback/FontFallbackChain.h"
#include "text/rich/RichTextLayoutRuns.h"

#include <unicode/uchar.h>

namespace morvik::tilano {
namespace {

// Such as direction isolates and joiners. They change how their neighbours look, and a font need not have them.
bool IsInvisible(CodePoint character) {
    return u_hasBinaryProperty(character, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

}

String RichTextString::ToXML() const {
    return m_text;
}

bool RichTextString::Equals(const IRichTextNode* other) const {
    const auto* string = rich_text_cast<RichTextString>(other);
    return string && string->m_text == m_text;
}

RichTextRef RichTextString::NormalizeInner(const RichTextVisualAttributes&) const {
    return m_text.empty() ? nullptr : this;
}

void RichTextString::GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                                           FontFallbackChain& chain) const {
    constexpr char16_t kWhiteSquare[] = u"\u25A1";
    constexpr CodePoint kSoftHyphen = 0xAD;

    for (int next = 0; next < m_text.Length();) {
        const int start = next;
        // This moves next past the whole code point, which takes two units for a surrogate pair,
        // so start and next enclose one character.
        const CodePoint character = m_text.GetNextChar_Bounded(next);
        // The soft hyphen is itself an ignorable character, so it has to be caught before the
        // tests below treat it as text.
        if (character == kSoftHyphen) {
            runs.AppendSoftHyphen();
            continue;
        }
        Ref<Font> font = chain.GetFontForCharacter(character);
        if (!font && IsInvisible(character)) {
            font = chain.GetPrimaryFont();
        }
        // Whitespace may go without a font, as there is nothing to draw. Any other character
        // without one shows as a white square.
        if (font || IsWhitespace(character)) {
            runs.Append(m_text.View().substr(start, next - start), font, attributes.m_color);
        } else {
            runs.Append(kWhiteSquare, chain.GetFontForCharacter(kWhiteSquare[0]), attributes.m_color);
        }
    }
}

}
