#pragma once

#include "scene/properties/IPropertyBacking.h"
#include "text/fonts/Font.h"
#include "text/rich/RichTextSpan.h"

// Three properties of a text node keep their values in its root span. A span never changes: setting one replaces it.

namespace morvik::tilano {

template <class T>
class RootSpanBacking : public ITempReferencedPropertyBacking<T> {
public:
    // The node's own reference, so that it always sees the current span.
    explicit RootSpanBacking(Ref<const RichTextSpan>& root) : m_root(root) {}

    T& Reference() override { return m_edited = this->Value(); }

    void DoneWithReference(bool changed) override {
        if (changed) {
            this->Set(m_edited);
        }
    }

protected:
    void SetAttributes(const RichTextVisualAttributes& attributes) {
        m_root = MakeRef<RichTextSpan>(attributes, m_root->GetChild());
    }

    Ref<const RichTextSpan>& m_root;

private:
    T m_edited;
};

class RichTextStringPropertyBacking final : public RootSpanBacking<String> {
public:
    using RootSpanBacking::RootSpanBacking;

    const String& Value() const override { return m_plainText; }
    void Set(const String& text) override;

    // Equal content is no change.
    void SetContent(const RichTextRef& content);

private:
    String m_plainText = u"";
};

class RichTextColorPropertyBacking final : public RootSpanBacking<Color> {
public:
    using RootSpanBacking::RootSpanBacking;

    const Color& Value() const override { return m_color; }
    void Set(const Color& color) override;

private:
    Color m_color;  // a copy, so that a reference to it outlives the span
};

// The span takes face, height and style from the library's font of that ID, and has none when there is no such font.
class RichTextFontFacePropertyBacking final : public RootSpanBacking<String> {
public:
    using RootSpanBacking::RootSpanBacking;

    const String& Value() const override { return m_id; }
    void Set(const String& id) override;

private:
    String m_id = u"";
    Ref<Font> m_font;  // keeps it from being collected
};

}
