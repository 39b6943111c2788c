#include "jni/spans/RichTextMarshalling.h"

#include "jni/spans/JavaSpanInfo.h"
#include "jni/spans/SpanTransition.h"
#include "text/rich/RichTextString.h"
#include "text/rich/RichTextTags.h"

#include <algorithm>

namespace morvik::jni {

using namespace tilano;

namespace {

// Trees are walked by recursion, but a text may have any number of spans. Only the outermost nest as nodes do; of all
// within those, each piece of text gets one look and one link.
constexpr size_t kDeepestNesting = 64;

// The first of these spans are those that have their sequence in the stack.
void StartSpans(const List<JavaSpan*>& open, JavaSpan::Stack& stack) {
    while (stack.size() <= std::min(open.size(), kDeepestNesting)) {
        open[stack.size() - 1]->Start(stack);
    }
}

// Java's spans may overlap, the nodes of a tree may not: those that outlast an outer span are split where it ends.
void EndSpan(JavaSpan* span, List<JavaSpan*>& open, JavaSpan::Stack& stack) {
    const size_t depth = open.IndexOf(span);
    while (stack.size() > depth + 1) {
        open[stack.size() - 2]->End(stack);
    }
    open.erase(depth);
    StartSpans(open, stack);
}

bool HasTags(const RichTextRef& node) {
    List<RichTextRef> tags;
    node->GetItemsInternal(tags, RichTextNodeType::Tags);
    return !tags.empty();
}

// The text as the open spans without a sequence make it look; null where a picture has taken its place.
RichTextRef MakePiece(const String& text, const List<JavaSpan*>& open, const JavaSpan::Stack& stack) {
    RichTextRef piece = MakeRef<RichTextString>(text);
    for (size_t index = open.size(); piece && index >= stack.size(); --index) {
        const RichTextRef wrapped = open[index - 1]->Wrap(piece);
        if (const bool isOuterLink = rich_text_cast<RichTextTags>(wrapped) && HasTags(piece); !isOuterLink) {
            piece = IRichTextNode::CallNormalize(wrapped, {});
        }
    }
    return piece;
}

RichTextRef BuildTree(const String& text, const List<SpanTransition>& transitions) {
    const auto root = MakeRef<RichTextSequence>();
    JavaSpan::Stack stack{root};
    List<JavaSpan*> open;

    int32_t position = 0;
    const auto appendTextUpTo = [&](int32_t index) {
        if (position < index) {
            stack.back()->Append(MakePiece(text.Sub(position, index - position), open, stack));
            position = index;
        }
    };

    for (const SpanTransition& transition : transitions) {
        appendTextUpTo(transition.Index());
        if (transition.isStart) {
            open.push_back(transition.span);
            StartSpans(open, stack);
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
