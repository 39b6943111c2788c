#pragma once

#include "jni/JObject.h"
#include "text/rich/IRichTextNode.h"

// Rich text crosses as a CharSequence with spans, on the thread of the Java caller. Null stays null.
template <>
struct morvik::jni::TypeMarshal<morvik::tilano::RichTextRef> {
    using JavaForm = Object<java::lang::CharSequence>;

    // A new SpannableString.
    static JavaForm Marshal(const tilano::RichTextRef& node);
    // Spans of unknown classes are dropped, and their text is kept.
    static tilano::RichTextRef Unmarshal(const JavaForm& sequence);
};
