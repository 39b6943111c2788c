/*
 * Merges a node's attributes with those around it. Face and height are the child's where it sets
 * them, and styles add up, so a child cannot switch off its parent's bold.
 */
#include "text/rich/RichTextVisualAttributes.h"

#include "jni/JObject.h"

namespace morvik::tilano {
namespace {

[[maybe_unused]] const jni::Class& s_javaClass =
    jni::StaticClass<"com/korvi/morvik/tilano/RichTextVisualAttributes">::Descriptor();

Color PaintOver(const Color& top, const Color& bottom) {
    // The bottom counts only as far as the top lets it through. Red 1 at alpha 0.5 over opaque red
    // 0 gives red 0.5 at alpha 1.
    const RealFloat bottomShare = bottom.a * (1 - top.a);
    const RealFloat alpha = top.a + bottomShare;
    // Two fully transparent colors would have mix divide by zero.
    if (alpha == 0) {
        return Color::None;
    }
    const auto mix = [&](RealFloat above, RealFloat below) { return (above * top.a + below * bottomShare) / alpha; };
    return {mix(top.r, bottom.r), mix(top.g, bottom.g), mix(top.b, bottom.b), alpha};
}

}

RichTextVisualAttributes RichTextVisualAttributes::Embed(const RichTextVisualAttributes& parent,
                                                         const RichTextVisualAttributes& child) {
    return {child.m_faceName.empty() ? parent.m_faceName : child.m_faceName,
            child.m_height > 0 ? child.m_height : parent.m_height,
            PaintOver(child.m_color, parent.m_color),
            parent.m_bold || child.m_bold,
            parent.m_italic || child.m_italic,
            parent.m_underline || child.m_underline,
            parent.m_strikeout || child.m_strikeout};
}

}
