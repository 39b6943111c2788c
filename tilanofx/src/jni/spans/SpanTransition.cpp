/*
 * Turns the spans of a Java text into a sorted list of starts and ends. GetSpanTransitions reads
 * and clamps each range, and Insert puts the two ends where they keep the nesting, so the list is
 * in order after each call.
 */
#include "jni/spans/SpanTransition.h"

#include <algorithm>

namespace morvik::jni {

List<SpanTransition> SpanTransition::GetSpanTransitions(const Object<android::text::Spanned>& spanned, int32_t length) {
    const Class& spanClass = android::text::style::CharacterStyle;
    const auto objects = spanned.Call<List<ObjectBase>>("getSpans", int32_t{0}, length, spanClass);

    List<SpanTransition> transitions;
    transitions.reserve(2 * objects.size());
    for (const ObjectBase& object : objects) {
        if (const Ref<JavaSpan> span = TypeMarshal<Ref<JavaSpan>>::Unmarshal(object)) {
            // With length 10, a range of -1 to 12 becomes 0 to 10, and 7 to 3 becomes the empty 7
            // to 7.
            const int32_t start = std::clamp(spanned.Call<int32_t>("getSpanStart", object), 0, length);
            const int32_t end = std::clamp(spanned.Call<int32_t>("getSpanEnd", object), start, length);
            Insert(transitions, span, start, end);
        }
    }
    return transitions;
}

void SpanTransition::Insert(List<SpanTransition>& transitions, const Ref<JavaSpan>& span, int32_t start, int32_t end) {
    const bool empty = start == end;
    const auto startsInside = [=](const SpanTransition& other) {
        return other.isStart && other.start == start && (empty || other.end < end);
    };
    const auto endsInside = [=](const SpanTransition& other) {
        return !other.isStart && other.end == end && other.start > start;
    };

    SpanTransition* opening = std::ranges::upper_bound(transitions, start, {}, &SpanTransition::Index);
    while (opening != transitions.begin() && startsInside(opening[-1])) {
        --opening;
    }
    SpanTransition* closing = std::ranges::lower_bound(opening, transitions.end(), end, {}, &SpanTransition::Index);
    // If 2 to 5 is in the list, adding 0 to 5 steps past its end, so the new span closes last.
    closing = std::find_if_not(closing, transitions.end(), endsInside);

    const size_t openingIndex = opening - transitions.begin();
    // The closing goes in first, as the opening would shift its place. For an empty span both
    // places are the same, and the opening, inserted second, lands in front.
    transitions.insert(closing - transitions.begin(), {/*isStart=*/false, start, end, span});
    transitions.insert(openingIndex, {/*isStart=*/true, start, end, span});
}

}
