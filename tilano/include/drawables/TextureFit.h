#pragma once

#include "core/math/Rectangle.h"
#include "core/math/Size.h"
#include "core/math/Vector2.h"
#include "core/math/Vector3.h"
#include "drawables/ScaleType.h"

namespace morvik::tilano {

inline Vector2 ToVector(const SizeI& size) {
    return {static_cast<RealFloat>(size.width), static_cast<RealFloat>(size.height)};
}

// Takes a sprite's polygon to the part of the sprite that its texture covers.
struct SpriteTransformer {
    Vector2 scale{1, 1};
    Vector2 offset;

    Vector3 Apply(const Vector3& p) const { return {offset.x + p.x * scale.x, offset.y + p.y * scale.y, p.z}; }
    Vector3 Undo(const Vector3& p) const { return {(p.x - offset.x) / scale.x, (p.y - offset.y) / scale.y, p.z}; }

    bool operator==(const SpriteTransformer&) const = default;
};

// What one sees of a texture on its sprite.
struct ShownPicture {
    RectangleF part;  // of the texture
    Vector2 corner;   // the top left one, from the sprite's middle
    Vector2 size;

    bool HasArea() const { return size.x > 0 && size.y > 0; }
    // But for rounding.
    bool LooksLike(const ShownPicture& other) const;
};

// The arithmetic of the scale types: which part of a texture shows on which part of a sprite.
struct TextureFit {
    ScaleType::Enum scaleType = ScaleType::Stretch;
    Vector2 sprite;
    SizeI texture;
    Vector2 extents{1, 1};          // the texture coordinates of the picture's far corner
    Vector2 alignment{0.5f, 0.5f};  // the share of the free room that lies before the texture
    Vector2 repeats{1, 1};

    // Without that, all of the texture shows on all of the sprite.
    bool HasArea() const { return sprite.x > 0 && sprite.y > 0 && texture.width > 0 && texture.height > 0; }

    RectangleF GetTextureCoordinates() const;
    SpriteTransformer GetSpriteTransformer() const;
    ShownPicture GetShownPicture() const;

private:
    bool FitUsingWidth() const;
    // The scale type, with FitWidth and FitHeight resolved into Fit or Fill.
    ScaleType::Enum Resolve() const;

    RectangleF GetScaleStretchExtents() const { return {0, 0, extents.x, extents.y}; }
    RectangleF GetScaleRepeatExtents() const { return {0, 0, extents.x * repeats.x, extents.y * repeats.y}; }
    RectangleF GetScaleFillExtents() const;
    RectangleF GetAdjustExtents(const RectangleF& whole, const Vector2& kept) const;

    SpriteTransformer GetSpriteTransformerByFit() const;
    SpriteTransformer GetSpriteTransformerByMatch() const;
    SpriteTransformer GetAdjustSpan(const Vector2& shown) const;
};

}
