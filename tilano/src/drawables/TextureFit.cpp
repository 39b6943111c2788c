/*
 * Works out which part of a texture is shown and which part of the sprite it covers. Both answers
 * go through Resolve, which turns FitWidth and FitHeight into Fit or Fill, so the coordinates and
 * the transformer agree on the type. Fill cuts the texture and leaves the sprite whole; Fit,
 * Center and ActualSize move and scale the sprite's polygon instead.
 */
#include "drawables/TextureFit.h"

namespace morvik::tilano {

bool ShownPicture::LooksLike(const ShownPicture& other) const {
    // Corner and size may differ by less than this, but the part of the texture must be equal.
    constexpr RealFloat unseen = 0.01f;
    return part == other.part && (corner - other.corner).Length() < unseen && (size - other.size).Length() < unseen;
}

// The sprite is narrower, for its height, than the texture.
bool TextureFit::FitUsingWidth() const {
    return double{sprite.x} * texture.height < double{sprite.y} * texture.width;
}

ScaleType::Enum TextureFit::Resolve() const {
    if (!HasArea()) {
        // This type falls to the default of both switches, so nothing is divided by a side of the
        // sprite.
        return ScaleType::FullTexture;
    }
    if (scaleType == ScaleType::FitWidth || scaleType == ScaleType::FitHeight) {
        // FitWidth keeps the texture's full width in sight, which means Fit in a narrower sprite
        // and Fill otherwise. FitHeight is the reverse.
        return FitUsingWidth() == (scaleType == ScaleType::FitWidth) ? ScaleType::Fit : ScaleType::Fill;
    }
    return scaleType;
}

// ---- The part of the texture

RectangleF TextureFit::GetTextureCoordinates() const {
    switch (Resolve()) {
        case ScaleType::Fill:
            return GetScaleFillExtents();
        case ScaleType::Repeat:
            return GetScaleRepeatExtents();
        case ScaleType::Fit:
        case ScaleType::Stretch:
        case ScaleType::Center:
        case ScaleType::ActualSize:
            return GetScaleStretchExtents();
        default:
            return {0, 0, 1, 1};
    }
}

RectangleF TextureFit::GetScaleFillExtents() const {
    const RealFloat across = ToVector(texture).x / sprite.x;  // texels a unit
    const RealFloat down = ToVector(texture).y / sprite.y;
    // A 200 by 100 texture in a 100 by 100 sprite has 2 texels a unit across and 1 down, so half
    // the width is kept and all the height.
    const Vector2 kept = FitUsingWidth() ? Vector2{down / across, 1} : Vector2{1, across / down};
    return GetAdjustExtents(GetScaleStretchExtents(), kept);
}

// Shrinks the rectangle towards the point of it that the alignment names.
RectangleF TextureFit::GetAdjustExtents(const RectangleF& whole, const Vector2& kept) const {
    // With a whole from 0 to 1, an alignment of 0.5 and half kept, the fixed point is 0.5 and the
    // result runs from 0.25 to 0.75.
    const Vector2 fixed{whole.right * alignment.x, whole.bottom * alignment.y};
    return {(whole.left - fixed.x) * kept.x + fixed.x, (whole.top - fixed.y) * kept.y + fixed.y,
            (whole.right - fixed.x) * kept.x + fixed.x, (whole.bottom - fixed.y) * kept.y + fixed.y};
}

// ---- The part of the sprite

SpriteTransformer TextureFit::GetSpriteTransformer() const {
    switch (Resolve()) {
        case ScaleType::Fit:
            return GetSpriteTransformerByFit();
        case ScaleType::Center:
        case ScaleType::ActualSize:
            return GetSpriteTransformerByMatch();
        default:
            return {};
    }
}

SpriteTransformer TextureFit::GetSpriteTransformerByFit() const {
    const Vector2 picture = ToVector(texture);
    // The tighter side decides: a 200 by 100 texture in a 100 by 100 sprite becomes 100 by 50,
    // which GetAdjustSpan centres with a scale of 0.5 and an offset of 25 down.
    return GetAdjustSpan(FitUsingWidth() ? Vector2{sprite.x, picture.y * (sprite.x / picture.x)}
                                         : Vector2{picture.x * (sprite.y / picture.y), sprite.y});
}

SpriteTransformer TextureFit::GetSpriteTransformerByMatch() const {
    // A texture larger than the sprite sticks out: 300 in 200, centred, gives a scale of 1.5 and
    // an offset of -50.
    return GetAdjustSpan(ToVector(texture));
}

ShownPicture TextureFit::GetShownPicture() const {
    if (!HasArea()) {
        return {};
    }
    // The corner is measured from the middle of the sprite, so a picture that fills a width of 100
    // starts at -50.
    const auto [scale, offset] = GetSpriteTransformer();
    return {.part = GetTextureCoordinates(),
            .corner = offset - sprite / 2,
            .size = {sprite.x * scale.x, sprite.y * scale.y}};
}

// Places a picture of that size in the sprite.
SpriteTransformer TextureFit::GetAdjustSpan(const Vector2& shown) const {
    return {.scale = {shown.x / sprite.x, shown.y / sprite.y},
            .offset = {(sprite.x - shown.x) * alignment.x, (sprite.y - shown.y) * alignment.y}};
}

}
