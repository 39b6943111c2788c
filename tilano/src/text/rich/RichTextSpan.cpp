/*
 * Lays visual attributes over a child node. Layout starts in GetLayoutRuns with the default
 * attributes. On the way down, each span embeds its own in those it is given, and passes the
 * result on with a font chain to match, while the nodes below fill one shared set of runs.
 * Normalizing removes styles that an outer span already gives, and spans that then have nothing to
 * say.
 */
#include "text/rich/RichTextSpan.h"

#include "text/fallback/FontFallback.h"
#include "text/rich/RichTextLayoutRuns.h"

namespace morvik::tilano {
namespace {

using Attributes = RichTextVisualAttributes;

struct StyleFlag {
    const char* name;
    bool FontIdAttributes::* isSet;
};

// Both the removal of inherited styles and the XML go through this table.
// RichTextVisualAttributes::Embed names the flags one by one, so a new flag has to be added there
// as well.
constexpr StyleFlag kStyleFlags[] = {{"bold", &Attributes::m_bold},
                                     {"italic", &Attributes::m_italic},
                                     {"underline", &Attributes::m_underline},
                                     {"strikethrough", &Attributes::m_strikeout}};

Attributes WithoutInheritedStyles(Attributes own, const Attributes& parent) {
    for (const StyleFlag& flag : kStyleFlags) {
        // Embedding only ever adds flags, so one the parent has is redundant: bold italic within
        // bold leaves italic. Face, height and color are kept even when they match the parent's.
        own.*flag.isSet = own.*flag.isSet && !(parent.*flag.isSet);
    }
    return own;
}

}

const RichTextVisualAttributes& RichTextSpan::GetDefaultLayoutAttributes() {
    // The object is never deleted, so the reference stays valid even while other statics are
    // destroyed.
    static const auto& attributes = *new Attributes;
    return attributes;
}

String RichTextSpan::ToXML() const {
    String text = u"";
    if (!m_attributes.m_faceName.empty()) {
        text += Format(u" font=\"%s\"", m_attributes.m_faceName);
    }
    if (m_attributes.m_height != 0) {
        text += Format(u" height=\"%f\"", m_attributes.m_height);
    }
    if (const Color& color = m_attributes.m_color; color != Color::None) {
        text += Format(u" color=\"%f, %f, %f, %f\"", color.r, color.g, color.b, color.a);
    }
    for (const StyleFlag& flag : kStyleFlags) {
        if (m_attributes.*flag.isSet) {
            text += Format(u" %s=\"true\"", flag.name);
        }
    }
    return WrapXML(u"span", text);
}

bool RichTextSpan::Equals(const IRichTextNode* other) const {
    const auto* span = rich_text_cast<RichTextSpan>(other);
    // Combinable is also asked about null, when the other node is no span. It must then say no, as
    // the next call uses the span.
    return Combinable(span) && ContentEquals(span->GetChild());
}

RichTextRef RichTextSpan::NormalizeInner(const RichTextVisualAttributes& parent) const {
    const Attributes own = WithoutInheritedStyles(m_attributes, parent);
    const RichTextRef child = CallNormalize(GetChild(), Attributes::Embed(parent, own));
    if (!child || own == Attributes()) {
        return child;
    }
    // A span right inside another becomes one with it: bold around italic gives a single bold
    // italic span. The inner attributes are the child in Embed, so its face and height win.
    if (const auto* inner = rich_text_cast<RichTextSpan>(child)) {
        const Attributes folded = Attributes::Embed(own, inner->m_attributes);
        return folded == Attributes() ? child : RichTextRef(MakeRef<RichTextSpan>(folded, inner->GetChild()));
    }
    // Handing back this node when nothing changed saves a copy, and lets a parent see by
    // comparison that its child is the same.
    if (child == GetChild() && own == m_attributes) {
        return this;
    }
    return MakeRef<RichTextSpan>(own, child);
}

Ref<RichTextLayoutRuns> RichTextSpan::GetLayoutRuns() const {
    const Attributes& outermost = GetDefaultLayoutAttributes();
    const auto runs = MakeRef<RichTextLayoutRuns>();
    GetLayoutRunsInternal(*runs, outermost, *FontFallback::Instance().GetChain(outermost));
    return runs;
}

void RichTextSpan::GetLayoutRunsInternal(RichTextLayoutRuns& runs, const RichTextVisualAttributes& attributes,
                                         FontFallbackChain&) const {
    const Attributes inside = Attributes::Embed(attributes, m_attributes);
    // The chain passed in belongs to the outer attributes, so a new one is fetched for the face
    // and styles in force here.
    CallGetLayoutRuns(GetChild(), runs, inside, *FontFallback::Instance().GetChain(inside));
}

void RichTextSpan::Emit(MemoryTracer* tracer) {
    const Ref<RichTextLayoutRuns> runs = GetLayoutRuns();
    tracer->EmitTag(u"RichTextSpan");
    tracer->EmitAllocation(sizeof(*this));
    tracer->EmitAllocation(runs->GetText());
    for (const RichTextLayoutRuns::Run& run : runs->GetRuns()) {
        tracer->EmitObject(run.font);
        tracer->EmitObject(run.image);
    }
}

}
