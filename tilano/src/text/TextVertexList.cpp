/*
 * Keeps the parallel vertex arrays at one length, and appends the start of another list by growing
 * them before copying into the new tail.
 */
#include "text/TextVertexList.h"

#include <algorithm>

namespace morvik::tilano {

void TextVertexList::Resize(size_t count) {
    positions.resize(count);
    uvs.resize(count);
    normals.resize(count);
    colors.resize(count, Color::White);
}

void TextVertexList::Merge(const TextVertexList& other, size_t count) {
    const size_t first = size();
    Resize(first + std::min(count, other.size()));
    const auto copy = [first](const auto& from, auto& to) {
        // Bounded by the room left, since count may have cut the other list short.
        std::copy_n(from.data(), std::min(from.size(), to.size() - first), to.data() + first);
    };
    copy(other.positions, positions);
    copy(other.uvs, uvs);
    copy(other.normals, normals);
    copy(other.colors, colors);
}

}
