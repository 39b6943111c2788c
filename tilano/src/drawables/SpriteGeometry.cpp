/*
 * Keeps a sprite's drawn polygon in step with its size, scale type, alignment and masks.
 * m_basePolygon holds the shape before fitting; UpdateGeometry copies it to Vertices, and
 * CalculateGeometry gives the copy its texture coordinates and moves it to where the TextureFit
 * wants it. m_fitted remembers that move, so that clipping, which cuts the fitted polygon, can be
 * taken back to base units. A setter called with update false leaves Vertices as they were until
 * something else calls UpdateGeometry.
 */
#include "drawables/Sprite.h"

#include "drawables/GeometryClipper.h"

#include "scene/Dirty.h"

#include <algorithm>
#include <array>
#include <utility>

// A sprite's polygon. It is rebuilt from the base polygon when something changes, never from frame to frame.
namespace morvik::tilano {

namespace {

constexpr std::array<Vector2, 4> kCorners = {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

Vector3 CornerOf(const Vector2& size, const Vector2& corner) {
    return {size.x * corner.x, size.y * corner.y, 0};
}

// The lengths are compared first, so polygon[2], the corner opposite the origin that gives the
// size to test against, is read only when there are four points. An empty polygon is no match.
bool IsRectangleFromOrigin(const List<Vector3>& polygon) {
    return std::ranges::equal(polygon, kCorners, [&](const Vector3& point, const Vector2& corner) {
        return point == CornerOf({polygon[2].x, polygon[2].y}, corner);
    });
}

void Transform(SpriteVertexList& polygon, const SpriteTransformer& transformer) {
    for (Vector3& position : polygon.positions) {
        position = transformer.Apply(position);
    }
}

// Maps 0 to 0, 1 to 0.5 and 2 or more to 1. The 0.0f has to stay the first argument of max, which
// returns that one when a comparison with NaN fails.
RealFloat AlignmentFactor(RealFloat alignment) {
    return std::min(std::max(0.0f, alignment), 2.0f) / 2;  // what is no number counts as 0
}

}

void Sprite::SetScaleType(tilano::ScaleType::Enum type, bool update) {
    ScaleType = type;
    LetTextureRepeat();
    if (update) {
        UpdateGeometry();
    }
}

void Sprite::SetTextureHorizontalAlignment(RealFloat alignment, bool update) {
    m_horizontalAlignment = alignment;
    if (update) {
        UpdateGeometry();
    }
}

void Sprite::SetTextureVerticalAlignment(RealFloat alignment, bool update) {
    m_verticalAlignment = alignment;
    if (update) {
        UpdateGeometry();
    }
}

// ---- Building it

void Sprite::SetDefaultGeometry() {
    // UpdateGeometry calls this method for an empty base and is called back below. Returning on
    // failure keeps the two from calling each other without end.
    if (!m_basePolygon.Resize(kCorners.size())) {
        return;
    }
    const Vector2 size = ToVector(m_builtSize);
    for (size_t index = 0; const Vector2& corner : kCorners) {
        // The unit corner doubles as the texture coordinate, which is what shows if
        // CalculateGeometry finds nothing to fit.
        m_basePolygon.SetAt(index++, CornerOf(size, corner), corner, {0, 0, 1});
    }
    UpdateGeometry();
    Dirty::SetDirty();
}

void Sprite::UpdateGeometry() {
    if (m_basePolygon.empty()) {
        SetDefaultGeometry();
        return;
    }
    Vertices = m_basePolygon;
    // Cleared because CalculateGeometry may return early, and a move left from the former fit
    // would not match the fresh, unmoved copy.
    m_fitted = {};
    CalculateGeometry();
    OnVerticesChanged();
}

void Sprite::CalculateGeometry() {
    // Center overwrites the stored alignments, so they stay centred after a change to another
    // scale type until they are set again.
    if (GetScaleType() == tilano::ScaleType::Center) {
        m_horizontalAlignment = HorizontalAlignment::Center;
        m_verticalAlignment = VerticalAlignment::Center;
    }
    const TextureFit fit = GetTextureFit();
    if (!fit.HasArea()) {
        return;
    }
    RectangleF shown = fit.GetTextureCoordinates();
    if (GetTexture()->IsFlipped()) {
        std::swap(shown.top, shown.bottom);
    }
    const Vector2 size = ToVector(m_builtSize);
    // This must come before Transform, while the positions are still in base units and dividing by
    // the size gives a share of the sprite. With a width of 200 and a shown part from 0.25 to
    // 0.75, x = 50 gives 0.25 + 0.25 * 0.5 = 0.375. Points made by clipping get their coordinates
    // the same way.
    for (size_t index = 0; const Vector3& position : Vertices.positions) {
        Vertices.uvs[index++] = {shown.left + position.x / size.x * shown.Width(),
                                 shown.top + position.y / size.y * shown.Height()};
    }
    m_fitted = fit.GetSpriteTransformer();
    const Vector3 growth = GetLayoutScale();  // by layout, which multiplies the polygon afterwards
    // The fit was worked out for the grown sprite, so an offset of 30 at a growth of 2 is kept as
    // 15, which layout turns into 30 again. The scale is a ratio and needs no such change.
    m_fitted.offset = {m_fitted.offset.x / growth.x, m_fitted.offset.y / growth.y};
    Transform(Vertices, m_fitted);
}

TextureFit Sprite::GetTextureFit() const {
    const Ref<Texture> texture = GetTexture();
    if (!texture) {
        return {};
    }
    const Vector2 size = ToVector(m_builtSize);
    const Vector3 growth = GetLayoutScale();
    // A processed copy has the shape of what it shows, but any number of texels.
    const bool texelIsUnit =
        GetScaleType() == tilano::ScaleType::ActualSize || GetScaleType() == tilano::ScaleType::Center;
    // Only the dimensions may come from the original; the extents belong to the texture that is
    // drawn.
    return {.scaleType = GetScaleType(),
            .sprite = {size.x * growth.x, size.y * growth.y},
            .texture = (texelIsUnit && m_original ? m_original : texture)->GetDimensions(),
            .extents = texture->GetUVExtents(),
            .alignment = {AlignmentFactor(m_horizontalAlignment), AlignmentFactor(m_verticalAlignment)},
            .repeats = {Scale.GetX() * growth.x, Scale.GetY() * growth.y}};
}

RectangleF Sprite::GetTextureCoordinates() const {
    return GetTextureFit().GetTextureCoordinates();
}

void Sprite::OnVerticesChanged() {
    if (const auto* object = static_cast<const SpriteRenderObject*>(m_renderObject.get())) {
        object->item->vertexData->positions = Vertices.positions;
        object->item->vertexData->uvs = Vertices.uvs;
    }
}

// ---- Following the node

// A size with a side of 0 is passed over: no factor could bring a flattened polygon back.
void Sprite::OnChangeSize(const SizeI& size) {
    if (size == m_builtSize || size.width == 0 || size.height == 0) {
        return;
    }
    const SizeI before = std::exchange(m_builtSize, size);
    if (before == SizeI()) {  // a polygon with a shape of its own is taken to have been made for this first size
        // An empty base is no rectangle, but it gets the default one all the same, since
        // UpdateGeometry builds it.
        IsRectangleFromOrigin(m_basePolygon.positions) ? SetDefaultGeometry() : UpdateGeometry();
        return;
    }
    // Later sizes stretch both polygons in place, so a clipped shape keeps its proportions. Going
    // from 100 to 150 multiplies x by 1.5.
    const Vector2 growth{ToVector(size).x / ToVector(before).x, ToVector(size).y / ToVector(before).y};
    Transform(Vertices, {.scale = growth});
    Transform(m_basePolygon, {.scale = growth});
    // A fitted point p * s + o grows to (p * g) * s + o * g: the scale s stays and the offset o
    // grows, so Undo still leads from Vertices back to the base polygon.
    m_fitted.offset = {m_fitted.offset.x * growth.x, m_fitted.offset.y * growth.y};
    OnVerticesChanged();
}

void Sprite::OnChangeScale(const Vector3& /*scale*/) {
    // The repeats in the fit depend on Scale, so the texture coordinates have to be worked out
    // again.
    UpdateGeometry();
}

Vector3 Sprite::GetBaseSize() const {
    return ScaledSize(Size.Value());
}

void Sprite::SetLayoutSizeOffsetOverride(const Vector3& offset) {
    if (m_original && GetScaleType() != tilano::ScaleType::Stretch && offset != GetLayoutSizeOffset()) {
        m_shownBlur.reset();  // the copy may hold only what showed before, so the next update makes another
    }
    RenderableNode::SetLayoutSizeOffsetOverride(offset);
    UpdateGeometry();
}

AABB Sprite::GetAABounds(const Matrix4& world) const {
    return Vertices.GetAABounds(world);
}

// ---- Clipping

Math::ClipResult::Enum Sprite::ClipToMask(const Mask& mask) {
    if (Vertices.empty()) {
        return Math::ClipResult::NoGeometry;
    }
    if (mask.Type.Value() != MaskType::ConvexPolygon) {
        return Math::ClipResult::NotClipped;
    }
    // The cut is made on a copy, so a result other than Clipped leaves the sprite as it is.
    SpriteVertexList clipped = Vertices;
    const auto result = GeometryClipper<SpriteVertexList>::ClipMask(mask.GetMaskVertices(), clipped);
    // A cut that leaves no points is not stored, because an empty base would make UpdateGeometry
    // build the full rectangle again. The caller still gets Clipped.
    if (result == Math::ClipResult::Clipped && !clipped.empty()) {
        // UpdateGeometry fits the base again, so without Undo the move would be applied twice.
        // With scale 0.5 and offset 25, a cut at 75 goes back to 100 and is then fitted to 75 once
        // more.
        for (Vector3& position : clipped.positions) {
            position = m_fitted.Undo(position);
        }
        m_basePolygon = clipped;
        UpdateGeometry();
    }
    return result;
}

Math::ClipResult::Enum Sprite::ClipToMasks() {
    auto result = Math::ClipResult::NotClipped;
    // Each mask cuts what the ones before it left, as ClipToMask stores its result in the polygon.
    // One cut is enough for Clipped, while NoGeometry ends the loop without marking anything
    // dirty.
    for (const Ref<Mask>& mask : GetMasks()) {
        const auto step = ClipToMask(*mask);
        if (step == Math::ClipResult::NoGeometry) {
            return step;
        }
        if (step == Math::ClipResult::Clipped) {
            result = step;
        }
    }
    Dirty::SetDirty();
    return result;
}

}
