/*
 * Rebuilds a nine-patch's vertices and indices when they are marked stale. LayOutIfNeeded cuts the
 * texture into regions, lets the two axes divide the sprite's size into segments, and hands the
 * result to the render object if there is one. Tiling is tried first when the mode asks for it,
 * with stretching as the fallback. Both give a cell's corners in the same order, so IndexCells
 * serves them both.
 */
#include "drawables/ninepatch/NinePatchSprite.h"

#include "drawables/TextureFit.h"

#include <algorithm>

// Turns the segments of a nine-patch's two axes into triangles. A cell is where a segment of each meets.
namespace morvik::tilano {

namespace {

constexpr size_t kMostVertices = 1 << 16;  // that 16-bit indices reach
constexpr size_t kCornersPerCell = 4;
// Two triangles that share the diagonal from corner 0 to corner 2. Callers must give the corners
// in order around the cell, or the quad would fold over itself.
constexpr size_t kCornersOfTriangles[] = {0, 1, 2, 0, 2, 3};

// A line across an axis.
struct Boundary {
    RealFloat position;
    RealFloat texture;
};

Boundary StartOf(const TileSegmentInfo& segment) {
    return {segment.start, segment.textureStart};
}

Boundary EndOf(const TileSegmentInfo& segment) {
    return {segment.end, segment.textureEnd};
}

// Of segments that join in the texture too, so that there is one boundary more than there are segments.
Boundary BoundaryAt(const List<TileSegmentInfo>& segments, size_t index) {
    // Three segments have boundaries 0 to 3. The list must not be empty, since index 0 reads the
    // first segment.
    return index == 0 ? StartOf(segments[0]) : EndOf(segments[index - 1]);
}

void SetVertex(SpriteVertexList& vertices, size_t index, const Boundary& x, const Boundary& y) {
    vertices.SetAt(index, {x.position, y.position, 0}, {x.texture, y.texture}, {0, 0, 1});
}

}

void NinePatchSprite::LayOutIfNeeded() {
    // Without a texture the flag stays set, so a later update tries again.
    const Ref<Texture> texture = m_needsLayout ? GetTexture() : nullptr;
    if (!texture) {
        return;
    }
    CutRegions(*texture);
    m_indices.resize(0);
    m_transparentIndexCount = 0;

    const Vector2 size = ToVector(Size.Value());
    const Vector2 scale{Scale.GetX() * GetLayoutScale().x, Scale.GetY() * GetLayoutScale().y};
    // TileLayout fails before it appends any index, so StretchLayout still starts from an empty
    // list.
    if (Mode.Value() != NinePatchMode::Tile || !TileLayout(size, scale)) {
        StretchLayout(size, scale);
    }
    const RectangleF picture = texture->GetUVCoordinates();
    for (Vector2& uv : m_vertices.uvs) {
        // Until here a uv is a fraction of the picture: with left at 0.2 and a width of 0.4, 0.5
        // becomes 0.4.
        uv = {picture.left + uv.x * picture.Width(), picture.top + uv.y * picture.Height()};
    }
    OnVerticesChanged();
    m_needsLayout = false;
}

// Neighbouring cells share their vertices.
void NinePatchSprite::StretchLayout(const Vector2& size, const Vector2& scale) {
    m_columns.Stretch(size.x, scale.x);
    m_rows.Stretch(size.y, scale.y);
    const List<TileSegmentInfo>& columns = m_columns.GetSegments();
    const List<TileSegmentInfo>& rows = m_rows.GetSegments();
    const size_t stride = columns.size() + 1;
    if (!m_vertices.Resize(stride * (rows.size() + 1))) {
        return;
    }
    for (size_t index = 0; index < m_vertices.size(); ++index) {
        // Three columns give a stride of 4, so vertex 6 lies on column boundary 2 and row boundary
        // 1. The cell at column 1, row 1 then has corners 5, 9, 10 and 6.
        SetVertex(m_vertices, index, BoundaryAt(columns, index % stride), BoundaryAt(rows, index / stride));
    }

    const size_t cellCount = columns.size() * rows.size();
    IndexCells(std::min(cellCount, OpaqueRegions.Value().size()), [&](size_t column, size_t row) {
        const size_t first = row * stride + column;
        return Corners{first, first + stride, first + stride + 1, first + 1};
    });
    m_indices.resize(cellCount * std::size(kCornersOfTriangles));  // regions without a flag draw nothing
}

// Each cell has vertices of its own. False when they would be too many.
bool NinePatchSprite::TileLayout(const Vector2& size, const Vector2& scale) {
    constexpr size_t kMostCells = kMostVertices / kCornersPerCell;
    const List<TileSegmentInfo>& columns = m_columns.GetSegments();
    const List<TileSegmentInfo>& rows = m_rows.GetSegments();
    // The order matters: the number of columns, read only after they are tiled, limits the rows.
    // With 100 columns, 16384 / 100 allows 163 rows, or 65200 vertices. The max avoids a division
    // by zero when there are no columns.
    if (!m_columns.Tile(size.x, scale.x, kMostCells) ||
        !m_rows.Tile(size.y, scale.y, kMostCells / std::max<size_t>(columns.size(), 1)) ||
        !m_vertices.Resize(kCornersPerCell * columns.size() * rows.size())) {
        return false;
    }
    for (size_t index = 0; const TileSegmentInfo& row : rows) {
        for (const TileSegmentInfo& column : columns) {
            SetVertex(m_vertices, index++, StartOf(column), StartOf(row));
            SetVertex(m_vertices, index++, StartOf(column), EndOf(row));
            SetVertex(m_vertices, index++, EndOf(column), EndOf(row));
            SetVertex(m_vertices, index++, EndOf(column), StartOf(row));
        }
    }
    IndexCells(columns.size() * rows.size(), [&](size_t column, size_t row) {
        const size_t first = kCornersPerCell * (row * columns.size() + column);
        return Corners{first, first + 1, first + 2, first + 3};
    });
    return true;
}

// Goes over the cells twice, first for those not flagged opaque and then for the opaque ones, so
// that m_transparentIndexCount alone splits the list for the draw passes. No columns means no
// cells, so the modulo never meets a zero.
template <class CornersOfCell>
void NinePatchSprite::IndexCells(size_t cellCount, CornersOfCell cornersOf) {
    const size_t columnCount = m_columns.GetSegments().size();
    const auto append = [&](bool opaque) {
        for (size_t cell = 0; cell < cellCount; ++cell) {
            if (IsCellOpaque(cell % columnCount, cell / columnCount) != opaque) {
                continue;
            }
            const Corners corners = cornersOf(cell % columnCount, cell / columnCount);
            for (const size_t corner : kCornersOfTriangles) {
                m_indices.push_back(static_cast<uint16_t>(corners[corner]));
            }
        }
    };
    append(false);
    m_transparentIndexCount = m_indices.size();
    append(true);
}

// Looks the flag up by region, so tiles cut from the same region share one. With 3 region columns,
// row region 1 and column region 2 make 1 * 3 + 2 = 5. A region past the end of the flags counts
// as transparent.
bool NinePatchSprite::IsCellOpaque(size_t column, size_t row) const {
    const size_t region =
        m_rows.GetSegments()[row].region * m_columns.GetRegionCount() + m_columns.GetSegments()[column].region;
    return region < OpaqueRegions.Value().size() && OpaqueRegions.Value()[region];
}

void NinePatchSprite::OnVerticesChanged() {
    if (!m_renderObject) {
        return;
    }
    VertexData& data = *static_cast<SpriteRenderObject&>(*m_renderObject).item->vertexData;
    data.positions = m_vertices.positions;
    data.uvs = m_vertices.uvs;
    data.indices = m_indices;
}

}
