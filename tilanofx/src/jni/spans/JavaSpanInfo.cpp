/*
 * Flattens a rich-text tree into one string and a list of Java spans. Append walks the tree depth
 * first, partly by way of AppendSpan and AppendTags, while m_text and m_entries grow side by side.
 * Those two note the length of the text before they walk their child and add entries after it,
 * which gives a range its two ends. A node of a kind that Append does not test for adds nothing.
 */
#include "jni/spans/JavaSpanInfo.h"

#include "core/math/SaturatingCast.h"
#include "text/rich/RichTextImage.h"
#include "text/rich/RichTextSpan.h"
#include "text/rich/RichTextString.h"
#include "text/rich/RichTextTags.h"

namespace morvik::jni {

using namespace tilano;
using namespace android::text::style;

JavaSpanInfo JavaSpanInfo::GetJavaSpanInfo(const IRichTextNode* node) {
    JavaSpanInfo info;
    info.Append(node);
    return info;
}

void JavaSpanInfo::Append(const IRichTextNode* node) {
    if (const auto* string = rich_text_cast<RichTextString>(node)) {
        m_text += string->GetPlainText();
    } else if (const auto* image = rich_text_cast<RichTextImage>(node)) {
        AppendImage(*image);
    } else if (const auto* span = rich_text_cast<RichTextSpan>(node)) {
        AppendSpan(*span);
    } else if (const auto* tags = rich_text_cast<RichTextTags>(node)) {
        AppendTags(*tags);
    } else if (const auto* sequence = rich_text_cast<RichTextSequence>(node)) {
        for (const RichTextRef& child : sequence->GetChildren()) {
            Append(child);
        }
    }
}

void JavaSpanInfo::AppendImage(const RichTextImage& image) {
    const Ref<Texture>& original = image.GetOriginal();
    // The picture adds no text, so its entry is empty: after "ab" it runs from 2 to 2. Without a
    // bitmap there is no entry at all.
    if (const JavaBitmap bitmap = original ? original->CreateJavaBitmapFromTexture() : JavaBitmap()) {
        const bool lowered = image.GetVerticalAlignment() == RichTextImageVerticalAlignment::Baseline;
        const JavaImageAlignment alignment = lowered ? JavaImageAlignment::Bottom : JavaImageAlignment::Baseline;
        AddEntry(ImageSpan.NewInstance(bitmap, alignment), m_text.Length());
    }
}

void JavaSpanInfo::AppendSpan(const RichTextSpan& span) {
    const int32_t start = m_text.Length();
    // The child must go in before the entries below are added. With "ab" already in the text and
    // "cd" in the child, start is 2 and these entries end at 4.
    Append(span.GetChild());

    const RichTextVisualAttributes& look = span.GetAttributes();
    if (!look.m_faceName.empty()) {
        AddEntry(TypefaceSpan.NewInstance(look.m_faceName), start);
    }
    if (look.m_height != 0) {
        AddEntry(AbsoluteSizeSpan.NewInstance(SaturatingCast<int32_t>(look.m_height)), start);
    }
    if (look.m_color != Color::None) {
        AddEntry(ForegroundColorSpan.NewInstance(look.m_color), start);
    }
    if (look.GetFlags() != FontFlags::Regular) {
        AddEntry(StyleSpan.NewInstance(look.GetFlags()), start);
    }
    if (look.m_underline) {
        AddEntry(UnderlineSpan.NewInstance(), start);
    }
    if (look.m_strikeout) {
        AddEntry(StrikethroughSpan.NewInstance(), start);
    }
}

void JavaSpanInfo::AppendTags(const RichTextTags& tags) {
    const int32_t start = m_text.Length();
    Append(tags.GetChild());

    // Of the tags only the link has a Java span here; others are left out, while their text is
    // kept.
    if (const String* url = tags.GetTags().Find(RichTextTags::UrlTagName); url && !url->empty()) {
        AddEntry(URLSpan.NewInstance(*url), start);
    }
}

void JavaSpanInfo::AddEntry(const ObjectBase& span, int32_t start) {
    m_entries.push_back({span, start, m_text.Length()});
}

}
