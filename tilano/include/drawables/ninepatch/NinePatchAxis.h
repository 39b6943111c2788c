#pragma once

#include "core/containers/List.h"
#include "core/math/Vector2.h"

namespace morvik::tilano {

// One piece of a laid-out axis.
struct TileSegmentInfo {
    RealFloat start = 0;  // in the node's units
    RealFloat end = 0;
    RealFloat textureStart = 0;  // from 0 to 1 across the picture
    RealFloat textureEnd = 0;
    size_t region = 0;
};

// The columns or the rows of a nine-patch: the regions into which its spans cut the picture, by turns fixed and
// stretchable, and their layout at a size. It keeps its memory from one layout to the next.
class NinePatchAxis {
public:
    // With more on each axis, 16-bit indices would not reach all corners of the regions.
    static constexpr size_t kMostSpans = 127;

    // Spans are (start, length). Those that are empty, out of order, outside the picture or too many stay fixed.
    // With none left, the whole picture is one region.
    void Cut(const List<Vector2I>& spans, int textureSize);

    size_t GetRegionCount() const { return m_boundaries.size() - 1; }
    // Its first texel, and the one after its last.
    Vector2I GetRegionDimension(size_t region) const { return {m_boundaries[region], m_boundaries[region + 1]}; }

    // Both fill `size` units, each of which covers `scale` pixels, so that a fixed texel covers one pixel.
    // Stretch makes a segment of each region, and shares the room among the spans by their lengths.
    void Stretch(RealFloat size, RealFloat scale);
    // Tile repeats each span instead, and cuts its last tile short. Without spans it traces and makes no segment.
    // False when that would take more than `mostSegments`.
    bool Tile(RealFloat size, RealFloat scale, size_t mostSegments);

    const List<TileSegmentInfo>& GetSegments() const { return m_segments; }

private:
    int GetTextureSize() const { return m_boundaries.back(); }
    RealFloat GetFixedTexels() const { return static_cast<RealFloat>(GetTextureSize() - m_spanTexels); }
    RealFloat GetLength(size_t region) const;
    bool IsSpan(size_t region) const { return region % 2 == m_firstSpanRegion; }
    RealFloat GetLaidOutEnd() const { return m_segments.empty() ? 0 : m_segments.back().end; }
    void Append(size_t region, RealFloat length, RealFloat texels);
    void EndAt(RealFloat size);

    List<int> m_boundaries{0, 0};  // of the regions, in texels
    size_t m_spanCount = 0;
    size_t m_firstSpanRegion = 0;  // 0 or 1
    int m_spanTexels = 0;          // of all spans together
    List<TileSegmentInfo> m_segments;
};

}
