#pragma once

#include "text/Text.h"
#include "text/rich/RichTextSequence.h"

namespace morvik::test {

// Installed with the project's packages. It has kerning pairs, Arabic and Hebrew, but no CJK.
inline constexpr char16_t kTestFace[] = u"DejaVuSans";

// The current library's font of that height, made if need be. The engine must run.
Ref<tilano::Font> FindFont(int height, const String& face = kTestFace);

// A text node of the registered class in that font, attached to `parent`. Its first baseline starts at `place`.
Ref<tilano::Text> AddText(tilano::Node& parent, int height = 20, const Vector2& place = {});

// Waits for the layout thread and hands its results to their nodes, as a host's frame does.
void FinishLayouts();

// Rich text in short: Sequence({Plain(u"a "), Span(Colored(red), Plain(u"b"))}).
tilano::RichTextRef Plain(const String& text);
tilano::RichTextRef Span(const tilano::RichTextVisualAttributes& attributes, const tilano::RichTextRef& child);
tilano::RichTextRef Sequence(std::initializer_list<tilano::RichTextRef> children);
tilano::RichTextVisualAttributes Colored(const Color& color);

// Attributes with only these flags set: With({&FontIdAttributes::m_bold}).
tilano::RichTextVisualAttributes With(std::initializer_list<bool tilano::FontIdAttributes::*> flags);

}
