#pragma once

#include "core/math/Color.h"
#include "core/math/Vector2.h"
#include "core/math/Vector3.h"

#include <vector>

namespace morvik::tilano {

// The corners of glyph quads, four for each, as four lists of one length. Shrinking keeps the memory.
struct TextVertexList {
    size_t size() const { return positions.size(); }

    // New vertices are zero and white.
    void Resize(size_t count);
    // Appends the first `count` vertices of another list.
    void Merge(const TextVertexList& other, size_t count);

    std::vector<Vector3> positions;
    std::vector<Vector2> uvs;
    std::vector<Vector3> normals;
    std::vector<Color> colors;
};

}
