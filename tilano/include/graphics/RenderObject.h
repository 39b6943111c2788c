#pragma once

#include "core/memory/Ref.h"
#include "graphics/Texture.h"
#include "graphics/VertexData.h"

// What a node hands to a shader policy when the material system is switched off. The node fills it before it draws.
namespace morvik::tilano {

// One draw call.
struct RenderItem : Referenced {
    // With empty vertex data of the registered class.
    explicit RenderItem(PrimitiveType primitive);

    Ref<VertexData> vertexData;
    Ref<Texture> texture;  // may be null
};

struct RenderOrder {
    enum Enum {
        BackToFront = 0,
        FrontToBack = 1,  // for the device's draw mode of that name: the node's z offset becomes its depth
    };
};

struct RenderObject : Referenced {
    RenderOrder::Enum GetRenderOrder() const { return renderOrder; }

    RenderOrder::Enum renderOrder = RenderOrder::BackToFront;
};

// Of sprites, nine-patches and freeze frames. Made by the class name "SpriteRenderObject".
struct SpriteRenderObject : RenderObject {
    // Of the registered class, with an empty item. Null when there is no such class.
    static Ref<SpriteRenderObject> Create(PrimitiveType primitive);

    Color color = Color::White;  // shows when the item has no texture
    Ref<RenderItem> item;
};

// Made by the class name "TextRenderObject". The single items may be null.
struct TextRenderObject : RenderObject {
    bool shadow = false;
    Vector3 shadowOffset;
    Color shadowColor = Color::Black;
    List<Ref<RenderItem>> glyphItems;
    List<Ref<RenderItem>> imageItems;
    Ref<RenderItem> softShadowItem;  // without one the glyphs are their own shadow
    Ref<RenderItem> underlineItem;
    Ref<RenderItem> strikeThroughItem;
};

}
