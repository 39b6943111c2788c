#pragma once

#include "jni/spans/JavaSpan.h"

namespace morvik::jni {

// One of the two ends of a span. Indices count UTF-16 units.
struct SpanTransition {
    // Those of all spans that a label understands, in the order of the text. At one index the spans that end there
    // come first, from the inside out, then the empty ones, then those that start, from the outside in. Of two with
    // the same range, the one that was attached later is inside.
    static List<SpanTransition> GetSpanTransitions(const Object<android::text::Spanned>& spanned, int32_t length);

    // Adds the two of one span, and keeps that order.
    static void Insert(List<SpanTransition>& transitions, const Ref<JavaSpan>& span, int32_t start, int32_t end);

    int32_t Index() const { return isStart ? start : end; }

    bool isStart = false;
    int32_t start = 0;
    int32_t end = 0;
    Ref<JavaSpan> span;
};

}
