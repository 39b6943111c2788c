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
    virtual void Start(Stack& stack) = 0;
    void End(Stack& stack) { stack.pop_back(); }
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
