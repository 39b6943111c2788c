#pragma once

#include "core/math/Rectangle.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace morvik::tilano {

// A view of the platform's nine-patch chunk: a header of 32 bytes, then the x divisions, the y divisions and the
// regions' colours, all of 32 bits. Divisions come in pairs: the start and the end of a span that stretches.
// The bytes are borrowed, and may lie at any address.
class Res_png_9patch {
public:
    // Marks the chunk as deserialized, and writes the offsets of its arrays into the header.
    // Nothing when the bytes are fewer than the header claims.
    static std::optional<Res_png_9patch> deserialize(std::span<std::byte> bytes);

    int numXDivs() const { return Count(XDivs); }
    int numYDivs() const { return Count(YDivs); }
    int numColors() const { return Count(Colors); }
    std::vector<int32_t> xDivs() const { return ReadArray(XDivs); }
    std::vector<int32_t> yDivs() const { return ReadArray(YDivs); }
    RectangleI padding() const;

    size_t serializedSize() const { return Offset(ArrayCount); }
    // Both leave the header's three offsets out: as they were in the destination, and 0 in new bytes.
    void serialize(std::span<std::byte> destination) const;
    std::vector<std::byte> serialize() const;

    // Turns the big-endian numbers of a PNG file into the device's, and back.
    void fileToDevice();

private:
    enum Array { XDivs, YDivs, Colors, ArrayCount };

    explicit Res_png_9patch(std::span<std::byte> bytes) : m_bytes(bytes) {}

    int Count(Array array) const;
    uint32_t Offset(Array array) const;
    std::vector<int32_t> ReadArray(Array array) const;

    std::span<std::byte> m_bytes;
};

}
