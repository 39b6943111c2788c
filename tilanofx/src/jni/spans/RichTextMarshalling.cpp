#include "jni/spans/RichTextMarshalling.h"

#include "jni/spans/JavaSpanInfo.h"
#include "jni/spans/SpanTransition.h"
#include "text/rich/RichTextString.h"

namespace morvik::jni {

using namespace tilano;

namespace {

// Java's spans may overlap, the nodes of a tree may not: those that outlast an outer span are split where it ends.
void EndSpan(JavaSpan* span, List<JavaSpan*>& open, JavaSpan::Stack& stack) {
    const size_t depth = open.IndexOf(span);
    for (size_t index = open.size(); index > depth; --index) {
        open[index - 1]->End(stack);
    }
    open.erase(depth);
    for (size_t index = depth; index < open.size(); ++index) {
        open[index]->Start(stack);
    }
}

RichTextRef BuildTree(const String& text, const List<SpanTransition>& transitions) {
    const auto root = MakeRef<RichTextSequence>();
    JavaSpan::Stack stack{root};
    List<JavaSpan*> open;

    int32_t position = 0;
    const auto appendTextUpTo = [&](int32_t index) {
        if (position < index) {
            stack.back()->Append(MakeRef<RichTextString>(text.Sub(position, index - position)));
            position = index;
        }
    };

    for (const SpanTransition& transition : transitions) {
        appendTextUpTo(transition.Index());
        if (transition.isStart) {
            transition.span->Start(stack);
            open.push_back(transition.span);
        } else {
            EndSpan(transition.span, open, stack);
        }
    }
    appendTextUpTo(text.Length());
    return root->NormalizeInner({});
}

}

auto TypeMarshal<RichTextRef>::Marshal(const RichTextRef& node) -> JavaForm {
    constexpr int32_t kNoFlags = 0;

    if (!node) {
        return {};
    }
    const JavaSpanInfo info = JavaSpanInfo::GetJavaSpanInfo(node);
    const JavaForm text = TypeMarshal<String>::Marshal(info.GetText());
    const auto spannable = android::text::SpannableString.NewInstance(text);
    for (const auto& [span, start, end] : info.GetEntries()) {
        spannable.Call("setSpan", span, start, end, kNoFlags);
    }
    return spannable;
}

RichTextRef TypeMarshal<RichTextRef>::Unmarshal(const JavaForm& sequence) {
    if (!sequence) {
        return nullptr;
    }
    AssertExceptionHandler handler;  // the text and its spans may be of the application's own classes
    const auto text = sequence.Call<String>("toString");
    if (const Object<android::text::Spanned> spanned{sequence}) {
        return BuildTree(text, SpanTransition::GetSpanTransitions(spanned, text.Length()));
    }
    return MakeRef<RichTextString>(text);
}

}
