/*
 * Gathers the text in one string, with runs that mark off its stretches of one font and color and
 * its images.
 */
#include "text/rich/RichTextLayoutRuns.h"

namespace morvik::tilano {

void RichTextLayoutRuns::Append(TextView text, const Ref<Font>& font, const Color& color) {
    const int start = m_text.Length();
    m_text += text;
    const int length = m_text.Length() - start;

    Run* last = m_runs.empty() ? nullptr : &m_runs.back();
    // An image's run has no font either, so without the check on image it could swallow whitespace
    // that has none.
    if (last && !last->image && last->font == font && last->color == color) {
        last->length += length;
    } else if (length > 0) {
        m_runs.push_back({.start = start, .length = length, .font = font, .color = color});
    }
}

void RichTextLayoutRuns::AppendImage(const Ref<Texture>& image, RealFloat descent, RealFloat ascentExtra) {
    // The start is taken before U+FFFC is added, the one character that holds the image's place.
    m_runs.push_back({.start = m_text.Length(),
                      .length = 1,
                      .image = image,
                      .imageDescent = descent,
                      .imageAscentExtra = ascentExtra});
    m_text += u"\uFFFC";
}

}
