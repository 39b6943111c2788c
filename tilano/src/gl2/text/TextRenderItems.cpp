/*
 * Translates a text's layout into render items made of plain triangles. BuildRenderItems makes one
 * item per batch and gathers the lines of all batches into two shared items.
 * RefreshRenderItemTextures later walks the batches in the same order to set the textures, so both
 * must see the same layout.
 */
#include "gl2/text/TextRenderItems.h"

#include "gl2/text/TextQuad.h"

#include "graphics/RenderObject.h"
#include "text/Text.h"

namespace morvik::tilano {
namespace {

// The item is made for its first quad.
void Append(Ref<RenderItem>& item, const TextQuad& quad) {
    if (!item) {
        item = MakeRef<RenderItem>(PrimitiveType::Triangles);
    }
    quad.AppendTo(*item->vertexData, kTriangleCorners);
}

void AppendBatch(const Text& text, const GlyphBatch& batch, TextRenderObject& object) {
    const Font* font = batch.m_font;
    // Stays null for an empty batch, and RefreshRenderItemTextures dereferences it, so a batch
    // needs at least one glyph.
    Ref<RenderItem> item;
    for (const GlyphInstance& instance : text.GetGlyphs(batch)) {
        Append(item, TextQuad::Of(instance));
        if (font && font->Underline.Value()) {
            Append(object.underlineItem, TextQuad::UnderlineOf(instance));
        }
        if (font && font->Strikeout.Value()) {
            Append(object.strikeThroughItem, TextQuad::StrikeoutOf(instance));
        }
    }
    (font ? object.glyphItems : object.imageItems).push_back(item);
}

}

void BuildRenderItems(const Text& text, TextRenderObject& object) {
    object.glyphItems.clear();
    object.imageItems.clear();
    // Append adds to an item that exists, so a leftover one would keep the quads of the last
    // layout.
    object.softShadowItem = nullptr;
    object.underlineItem = nullptr;
    object.strikeThroughItem = nullptr;
    for (const GlyphBatch& batch : text.GetBatches()) {
        AppendBatch(text, batch, object);
    }
    object.shadow = text.Shadow.Value();
    object.shadowOffset = text.GetShadowOffset();
    object.shadowColor = text.GetShadowColor();
    if (object.shadow && text.GetSoftShadowTexture()) {
        Append(object.softShadowItem, TextQuad::Plain(text.GetShadowRect(), {0, 0, 0, object.shadowColor.a}));
        object.softShadowItem->texture = text.GetSoftShadowTexture();
    }
}

void RefreshRenderItemTextures(const Text& text, TextRenderObject& object) {
    Ref<RenderItem>* glyphItem = object.glyphItems.begin();
    Ref<RenderItem>* imageItem = object.imageItems.begin();
    for (const GlyphBatch& batch : text.GetBatches()) {
        // For batches of font, image and font this picks glyphItems[0], imageItems[0] and
        // glyphItems[1].
        RenderItem& item = batch.m_font ? **glyphItem++ : **imageItem++;
        item.texture = GetTextureOf(text.GetGlyphs(batch).front());
    }
}

}
