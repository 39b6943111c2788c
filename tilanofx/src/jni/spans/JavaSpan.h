#pragma once

#include "jni/JObject.h"
#include "text/rich/RichTextSequence.h"

namespace morvik::jni {

using JavaCharacterStyle = Object<android::text::style::CharacterStyle>;

// What a Java span says about its text, as a step in building a rich-text tree.
class JavaSpan : public Referenced {
public:
    // The sequences of the spans that are open, the outermost first. New nodes go into the last.
    using Stack = List<Ref<tilano::RichTextSequence>>;

    // A span that overlaps the end of another is ended there and started again.
    void Start(Stack& stack) {
        const auto inside = MakeRef<tilano::RichTextSequence>();
        stack.back()->Append(Wrap(inside));
        stack.push_back(inside);
    }
    void End(Stack& stack) { stack.pop_back(); }

    // The node for a part of the span's text; null when nothing of that shows.
    virtual tilano::RichTextRef Wrap(const tilano::RichTextRef& text) = 0;
};

// Null for a span of a class that means nothing to a label.
template <>
struct TypeMarshal<Ref<JavaSpan>> {
    using JavaForm = JavaCharacterStyle;
    static Ref<JavaSpan> Unmarshal(const JavaForm& span);
};

// The numbers of DynamicDrawableSpan.getVerticalAlignment.
enum class JavaImageAlignment : int32_t { Bottom, Baseline };

}
