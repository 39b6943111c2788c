// How a text node is loaded and saved, and the style that loading gives it.

#include "text/Text.h"

#include "text/fonts/FontLibrary.h"

#include "content/LibraryManager.h"
#include "settings/StyleSelector.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

// Updates stay suspended while properties and style are set, so that they cause one layout at
// most. ResumeStringUpdate is reached even when loading fails, or the node would stay suspended.
bool Text::Load(Deserializer& in) {
    SuspendStringUpdate();
    const bool loaded = RenderableNode::Load(in);
    // The style comes after the loaded properties, and so its values win over them.
    if (StyleSelector& styles = StyleSelector::Instance(); StyleID.Value() != 0 && styles.GetLoadSystemStyleSheet()) {
        ApplyStyle(*styles.Select(StyleID.Value()));
    }
    const bool ready = loaded && InitializeMaterials();
    FontID.Update(0, 0);  // the first font of its keyframes, which would not ask for a layout
    ResumeStringUpdate();
    return ready;
}

bool Text::InternalSave(Serializer& out) {
    if (!RenderableNode::InternalSave(out)) {
        return false;
    }
    // A text without a background writes no element at all. The type goes with the element because
    // LoadBackground insists on finding it.
    return !m_background ||
           out.WriteElement("BGImgInfo", m_background->GetSerializeType(), [&] { return m_background->Save(out); });
}

bool Text::InternalLoad(Deserializer& in) {
    // The flag is tested after the base class has loaded. It tells whether a BGImgInfo is to be
    // expected, and SetBackground keeps it in step with the background that InternalSave writes.
    return RenderableNode::InternalLoad(in) && (!EnableBackGround.Value() || LoadBackground(in));
}

// One of an unknown class is skipped.
bool Text::LoadBackground(Deserializer& in) {
    const auto info = in.Enter("BGImgInfo");
    if (uint32_t classHash = 0; !info || !in.Read("Type", classHash)) {
        return false;
    }
    const Ref<Node> background = in.CreateObject<Node>();
    if (!background) {
        return true;
    }
    if (const auto node = in.Enter("Node"); !node || !background->Load(in)) {
        return false;
    }
    // The node is taken over only once it has loaded completely, so a failure leaves m_background
    // as it was.
    m_background = background;
    return true;
}

// ---- Styles

void Text::ApplyStyle(const Style& style) {
    if (morvik::Color color; style.GetValue(StyleHashValue::TextColor, color)) {
        Color = color;
    }
    // The details count only if the style itself turns the shadow on. When it says nothing of a
    // shadow, the loaded one keeps its own.
    if (style.GetValue(StyleHashValue::Shadow, Shadow.Reference()) && Shadow.Value()) {
        ApplyShadowStyle(style);
    }
    ApplyFontStyle(style);
}

void Text::ApplyShadowStyle(const Style& style) {
    // A direction needs both parts. One alone is ignored.
    if (Vector2 direction; style.GetValue(StyleHashValue::ShadowDx, direction.x) &&
                           style.GetValue(StyleHashValue::ShadowDy, direction.y)) {
        ShadowDirection = direction;
    }
    if (RealFloat distance = 0; style.GetValue(StyleHashValue::ShadowDistance, distance)) {
        ShadowDistance = distance;
    }
    if (morvik::Color color; style.GetValue(StyleHashValue::ShadowColor, color)) {
        ShadowColor = color;
    }
    ShadowOpacity = kFullShadowOpacity;
}

void Text::ApplyFontStyle(const Style& style) {
    const Ref<Font> font = FindMainFont();
    if (!font) {
        Debug::Trace(TraceLevel::Debug, "[Style Sheet] - Could not find FontID %s\n", FontID.Value());
        return;
    }
    // Starting from the current font keeps what the style leaves open: a style with only Bold
    // turns a plain font of height 20 into a bold one of 20. If no such font is found, FontID
    // stays.
    FontIdAttributes wanted = font->GetAttributes();
    if (int size = 0; style.GetValue(StyleHashValue::TextSize, size)) {
        wanted.m_height = static_cast<RealFloat>(size);
    }
    style.GetValue(StyleHashValue::Bold, wanted.m_bold);
    style.GetValue(StyleHashValue::Italic, wanted.m_italic);

    if (const Ref<Font> styled = LibraryManager::Instance().GetCurrentFontLibrary()->FindFont(wanted)) {
        FontID = styled->GetID();
    } else {
        Debug::Trace(TraceLevel::Debug, "[Style Sheet] - Unable to add Stylize Font to Font library.\n");
    }
}

}
