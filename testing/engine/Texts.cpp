/*
 * Makes fonts, text nodes and rich text for tests through the engine's own singletons, so the
 * engine must be running for all but the rich text. Texts name their font by ID, and their layouts
 * arrive only once FinishLayouts has waited for the worker and handed them over.
 */
#include "testing/engine/Texts.h"

#include "content/LibraryManager.h"
#include "core/registry/ClassFactory.h"
#include "text/TextLayoutWorker.h"
#include "text/fonts/FontLibrary.h"
#include "text/rich/RichTextString.h"

#include <stdexcept>

namespace morvik::test {

using namespace tilano;

Ref<Font> FindFont(int height, const String& face) {
    FontIdAttributes attributes;
    attributes.m_faceName = face;
    attributes.m_height = static_cast<RealFloat>(height);
    return LibraryManager::Instance().GetCurrentFontLibrary()->FindFont(attributes);
}

Ref<Text> AddText(Node& parent, int height, const Vector2& place) {
    const Ref<Text> text = ClassFactory::Instance().Create<Text>(NameHash("Text"));
    // The ID is all the node is given, and it comes from the default face at this height.
    text->FontID = FindFont(height)->GetID();
    text->Position = Vector3{place.x, place.y, 0};
    parent.Attach(text);
    return text;
}

void FinishLayouts() {
    constexpr uint32_t kPatienceMs = 60'000;
    if (!TextLayoutWorker::Instance().WaitForLayouts(kPatienceMs)) {
        throw std::runtime_error("the layout thread does not finish");
    }
    // Runs on the calling thread, which thus acts as the render thread. It has to follow the wait,
    // or layouts still in progress would be missed.
    TextLayoutWorker::Instance().Process_RenderThread();
}

RichTextRef Plain(const String& text) {
    return MakeRef<RichTextString>(text);
}

RichTextRef Span(const RichTextVisualAttributes& attributes, const RichTextRef& child) {
    return MakeRef<RichTextSpan>(attributes, child);
}

RichTextRef Sequence(std::initializer_list<RichTextRef> children) {
    return MakeRef<RichTextSequence>(children);
}

RichTextVisualAttributes Colored(const Color& color) {
    return {{}, color};
}

RichTextVisualAttributes With(std::initializer_list<bool FontIdAttributes::*> flags) {
    RichTextVisualAttributes attributes;
    for (const auto flag : flags) {
        // Each flag is a pointer to a member, so a caller can pick fields without a setter for
        // each.
        attributes.*flag = true;
    }
    return attributes;
}

}
