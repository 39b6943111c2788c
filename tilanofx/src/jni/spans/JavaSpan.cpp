/*
 * Reads Java text spans into objects that wrap rich-text nodes. TypeMarshal picks the class: first
 * a picture, then a look, which GetAttributes gathers, then a link; a span that fits none of these
 * gives null. What is needed from the Java span is read while the object is made, so Wrap later
 * works from stored values alone. One span may be asked to wrap several times, once for each part
 * of its text; a look or a link then repeats, a picture does not.
 */
#include "jni/spans/JavaSpan.h"

#include "text/rich/RichTextImage.h"
#include "text/rich/RichTextSpan.h"
#include "text/rich/RichTextTags.h"

namespace morvik::jni {

using namespace tilano;
using namespace android::text::style;

namespace {

// Gives its text a look.
class SpanJavaSpan final : public JavaSpan {
public:
    explicit SpanJavaSpan(const RichTextVisualAttributes& attributes) : m_attributes(attributes) {}

    RichTextRef Wrap(const RichTextRef& text) override { return MakeRef<RichTextSpan>(m_attributes, text); }

private:
    const RichTextVisualAttributes m_attributes;
};

class URLJavaSpan final : public JavaSpan {
public:
    explicit URLJavaSpan(const Object<URLSpan>& span) : m_url(span.Call<String>("getURL")) {}

    RichTextRef Wrap(const RichTextRef& text) override {
        const auto tags = MakeRef<RichTextTags>(text);
        tags->SetTag(RichTextTags::UrlTagName, m_url);
        return tags;
    }

private:
    const String m_url;
};

// Its picture takes the place of all that it covers.
class DynamicDrawableJavaSpan final : public JavaSpan {
public:
    explicit DynamicDrawableJavaSpan(const Object<DynamicDrawableSpan>& span) {
        const Ref<Texture> texture = Texture::CreateTextureFromJavaDrawable(span.Call<JavaDrawable>("getDrawable"));
        // The names cross over: Java's Bottom becomes Baseline here, and any other value becomes
        // Bottom. JavaSpanInfo::AppendImage maps them back the same way, so the two must change
        // together.
        const bool lowered = span.Call<JavaImageAlignment>("getVerticalAlignment") == JavaImageAlignment::Bottom;
        m_image = MakeRef<RichTextImage>(
            texture, lowered ? RichTextImageVerticalAlignment::Baseline : RichTextImageVerticalAlignment::Bottom);
    }

    // The covered node is dropped. When Start passes its new sequence, that sequence still goes on
    // the stack but hangs from no parent, so text added to it never shows.
    RichTextRef Wrap(const RichTextRef&) override { return std::exchange(m_image, nullptr); }

private:
    RichTextRef m_image;  // null once it is placed: it shows once, however often the span starts
};

// Sets both flags, so a style without one of the bits clears that flag.
void SetStyle(RichTextVisualAttributes& look, int32_t style) {
    look.m_bold = style & FontFlags::Bold;
    look.m_italic = style & FontFlags::Italic;
}

void SetFamily(RichTextVisualAttributes& look, const String& family) {
    if (!family.empty()) {
        look.m_faceName = family;
    }
}

void ReadTextAppearance(RichTextVisualAttributes& look, const Object<TextAppearanceSpan>& span) {
    SetFamily(look, span.Call<String>("getFamily"));
    // A negative size becomes 0, which JavaSpanInfo::AppendSpan takes as no height: -1 gives 0, 24
    // stays 24.
    look.m_height = static_cast<RealFloat>(std::max(span.Call<int32_t>("getTextSize"), 0));
    if (const auto colors = span.Call<Object<android::content::res::ColorStateList>>("getTextColor")) {
        look.m_color = colors.Call<Color>("getDefaultColor");
    }
    SetStyle(look, span.Call<int32_t>("getTextStyle"));
}

// Nothing for a span that is not about the look of its text.
std::optional<RichTextVisualAttributes> GetAttributes(const JavaCharacterStyle& span) {
    RichTextVisualAttributes look;
    if (const Object<AbsoluteSizeSpan> size{span}) {
        look.m_height = static_cast<RealFloat>(size.Call<int32_t>("getSize"));
    } else if (const Object<ForegroundColorSpan> color{span}) {
        look.m_color = color.Call<Color>("getForegroundColor");
    } else if (const Object<StyleSpan> style{span}) {
        SetStyle(look, style.Call<int32_t>("getStyle"));
    } else if (UnderlineSpan.IsInstance(span)) {
        look.m_underline = true;
    } else if (StrikethroughSpan.IsInstance(span)) {
        look.m_strikeout = true;
    } else if (const Object<TypefaceSpan> typeface{span}) {
        SetFamily(look, typeface.Call<String>("getFamily"));
    } else if (const Object<TextAppearanceSpan> appearance{span}) {
        ReadTextAppearance(look, appearance);
    } else {
        // Sends Unmarshal on to the test for a link, which an empty look would have cut short.
        return std::nullopt;
    }
    return look;
}

}

Ref<JavaSpan> TypeMarshal<Ref<JavaSpan>>::Unmarshal(const JavaForm& span) {
    if (const Object<DynamicDrawableSpan> drawable{span}) {
        return MakeRef<DynamicDrawableJavaSpan>(drawable);
    }
    if (const auto attributes = GetAttributes(span)) {
        return MakeRef<SpanJavaSpan>(*attributes);
    }
    if (const Object<URLSpan> link{span}) {
        return MakeRef<URLJavaSpan>(link);
    }
    return nullptr;
}

}
