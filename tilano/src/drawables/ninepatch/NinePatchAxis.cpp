#include "drawables/ninepatch/NinePatchAxis.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"

#include <algorithm>

namespace morvik::tilano {

void NinePatchAxis::Cut(const List<Vector2I>& spans, int textureSize) {
    m_boundaries.resize(1);
    m_spanCount = 0;
    m_spanTexels = 0;
    for (const auto& [start, length] : spans) {
        const bool fits =
            textureSize > 1 && start >= m_boundaries.back() && length > 0 && length <= textureSize - start;
        if (!fits || m_spanCount == kMostSpans) {
            continue;
        }
        if (m_spanCount == 0) {
            m_firstSpanRegion = start == 0 ? 0 : 1;
        }
        if (start != 0) {
            m_boundaries.push_back(start);
        }
        m_boundaries.push_back(start + length);
        m_spanTexels += length;
        ++m_spanCount;
    }
    if (m_spanCount == 0 || m_boundaries.back() != textureSize) {
        m_boundaries.push_back(textureSize);
    }
}

void NinePatchAxis::Stretch(RealFloat size, RealFloat scale) {
    m_segments.resize(0);
    if (m_spanCount == 0) {
        m_segments.push_back({.end = size, .textureEnd = 1});
        return;
    }
    if (scale <= 1 && scale * size <= static_cast<RealFloat>(GetTextureSize())) {
        scale = 1;  // what is scaled below the picture's size shrinks as a whole
    }
    const RealFloat room = size * scale - GetFixedTexels();
    for (size_t region = 0; region < GetRegionCount(); ++region) {
        const RealFloat texels = GetLength(region);
        const RealFloat pixels = IsSpan(region) ? room * (texels / static_cast<RealFloat>(m_spanTexels)) : texels;
        Append(region, pixels / scale, texels);
    }
    EndAt(size);
}

bool NinePatchAxis::Tile(RealFloat size, RealFloat scale, size_t mostSegments) {
    m_segments.resize(0);
    if (m_spanCount == 0) {
        Debug::Trace(TraceLevel::Error,
                     "[NinePatch] Invalid 9-patch setting. NinePatchPair count(%d), textureSize size(%d).\n",
                     m_spanCount, GetTextureSize());
        return true;
    }
    if (scale <= 1 && scale * size < GetFixedTexels()) {
        scale = 1;
        Debug::Trace(TraceLevel::Error,
                     "[NinePatch] Invalid 9-patch setting. Real sprite size(%f) can't fill in texture(%d).\n", size,
                     GetTextureSize());
    }
    const RealFloat repeats = (size * scale - GetFixedTexels()) / static_cast<RealFloat>(m_spanTexels);
    const size_t tiles = SaturatingCast<uint32_t>(Ceil(repeats));
    if (m_spanCount * tiles + GetRegionCount() - m_spanCount > mostSegments) {
        return false;
    }
    for (size_t region = 0; region < GetRegionCount(); ++region) {
        if (!IsSpan(region)) {
            Append(region, GetLength(region) / scale, GetLength(region));
            continue;
        }
        for (size_t tile = 0; tile < tiles; ++tile) {
            const RealFloat texels = GetLength(region) * std::min<RealFloat>(repeats - static_cast<RealFloat>(tile), 1);
            Append(region, texels / scale, texels);
        }
    }
    EndAt(size);
    return true;
}

RealFloat NinePatchAxis::GetLength(size_t region) const {
    return static_cast<RealFloat>(m_boundaries[region + 1] - m_boundaries[region]);
}

// The segment shows that many texels from the start of the region.
void NinePatchAxis::Append(size_t region, RealFloat length, RealFloat texels) {
    const RealFloat start = GetLaidOutEnd();
    const auto firstTexel = static_cast<RealFloat>(m_boundaries[region]);
    const auto textureSize = static_cast<RealFloat>(GetTextureSize());
    m_segments.push_back(
        {start, start + length, firstTexel / textureSize, (firstTexel + texels) / textureSize, region});
}

// A fixed last region takes up what rounding has left, and what a node that is too small lacks.
void NinePatchAxis::EndAt(RealFloat size) {
    if (!IsSpan(GetRegionCount() - 1)) {
        m_segments.back().end = size;
    }
}

}
