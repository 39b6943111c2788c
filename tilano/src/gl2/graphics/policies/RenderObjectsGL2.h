/*
 * Adds to the shared render objects what GLES2 drawing asks of them.
 */
#pragma once

#include "core/math/Matrix4.h"
#include "graphics/RenderObject.h"

// The render objects as the GLES2 shader policies see them.
namespace morvik::tilano {

struct SpriteTextureType {
    enum Enum { Normal = 0, None = 1, ETC = 2, External = 3 };
};

struct SpriteRenderObjectGL2 final : SpriteRenderObject {
    SpriteTextureType::Enum GetTextureType() const;
    // False without a texture, so a plain colour counts as not premultiplied.
    bool HasPremultiply() const { return item->texture && item->texture->IsPremultiplied(); }
    const Color& GetSolidColor() const { return color; }
};

struct TextRenderObjectGL2 final : TextRenderObject {};

struct MaskRenderObjectGL2 final : RenderObject {
    Matrix4 matrix;  // to clip space
    Color color = Color::White;
    // Made anew for each object that is constructed; copies of the object share it.
    Ref<RenderItem> item = MakeRef<RenderItem>(PrimitiveType::Triangles);
};

}
