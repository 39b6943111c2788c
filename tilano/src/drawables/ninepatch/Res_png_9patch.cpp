/*
 * Gives typed access to a nine-patch chunk that stays in the caller's buffer. deserialize checks
 * the size, trims the view and fills in the header; the readers then find their places from the
 * counts and return copies. The buffer must be writable and outlive the chunk.
 */
#include "drawables/ninepatch/Res_png_9patch.h"

#include "core/io/ByteReader.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace morvik::tilano {

namespace {

constexpr size_t kWordSize = 4;

// Places in the header.
constexpr size_t kDeserializedFlag = 0;
constexpr size_t kCounts = 1;                  // a byte for each array
constexpr size_t kOffsetWords[] = {4, 8, 28};  // one for each array
constexpr size_t kPaddings = 12;               // left, right, top, bottom
constexpr size_t kPaddingsSize = 4 * kWordSize;
constexpr size_t kHeaderSize = 32;

// The length must be a multiple of 4. Bytes 00 00 00 0A become 0A 00 00 00, and a second call
// turns them back.
void ReverseWords(std::span<std::byte> words) {
    for (size_t start = 0; start < words.size(); start += kWordSize) {
        std::ranges::reverse(words.subspan(start, kWordSize));
    }
}

}

std::optional<Res_png_9patch> Res_png_9patch::deserialize(std::span<std::byte> bytes) {
    Res_png_9patch chunk(bytes);
    // The header's size is tested first, because the counts that decide the full size lie inside
    // it.
    if (bytes.size() < kHeaderSize || bytes.size() < chunk.serializedSize()) {
        return std::nullopt;
    }
    chunk.m_bytes = bytes.first(chunk.serializedSize());
    bytes[kDeserializedFlag] = std::byte{1};
    for (const Array array : {XDivs, YDivs, Colors}) {
        const uint32_t offset = chunk.Offset(array);
        std::memcpy(&bytes[kOffsetWords[array]], &offset, sizeof offset);
    }
    return chunk;
}

int Res_png_9patch::Count(Array array) const {
    return std::to_integer<uint8_t>(m_bytes[kCounts + array]);
}

// Adds up the arrays that come before and ignores the offsets stored in the header. Counts of 2, 2
// and 9 put the arrays at 32, 40 and 48.
uint32_t Res_png_9patch::Offset(Array array) const {
    uint32_t offset = kHeaderSize;
    for (int before = 0; before < array; ++before) {
        offset += kWordSize * Count(static_cast<Array>(before));
    }
    return offset;
}

std::vector<int32_t> Res_png_9patch::ReadArray(Array array) const {
    std::vector<int32_t> values(Count(array));
    ByteReader(m_bytes.subspan(Offset(array))).ReadArray(values.data(), values.size());
    return values;
}

RectangleI Res_png_9patch::padding() const {
    // Stored as left, right, top, bottom, which is not the order of RectangleI.
    const auto [left, right, top, bottom] = ByteReader(m_bytes.subspan(kPaddings)).Read<std::array<int32_t, 4>>();
    return {left, top, right, bottom};
}

// Leaves the offset words of the destination alone, as deserialize computes them anew. The
// destination must have room for serializedSize() bytes.
void Res_png_9patch::serialize(std::span<std::byte> destination) const {
    std::ranges::copy(m_bytes.first(kCounts + ArrayCount), destination.begin());
    std::ranges::copy(m_bytes.subspan(kPaddings, kPaddingsSize), destination.begin() + kPaddings);
    std::ranges::copy(m_bytes.subspan(kHeaderSize), destination.begin() + kHeaderSize);
}

std::vector<std::byte> Res_png_9patch::serialize() const {
    std::vector<std::byte> bytes(serializedSize());
    serialize(bytes);
    return bytes;
}

// Must come before paddings or arrays are read, and only once, since a second call undoes the
// first. The offsets are left out because deserialize wrote them in the machine's own order.
void Res_png_9patch::fileToDevice() {
    ReverseWords(m_bytes.subspan(kPaddings, kPaddingsSize));
    ReverseWords(m_bytes.subspan(kHeaderSize));
}

}
