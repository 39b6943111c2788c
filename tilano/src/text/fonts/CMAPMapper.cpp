/*
 * Maps Unicode characters to glyph indices straight from the bytes of a font's cmap table.
 * createUnicodeMapper picks a Windows subtable and wraps it in the mapper for its format, which
 * finds a character's range by binary search. The mappers hold views and copy nothing, so the
 * table's bytes must outlive them.
 */
#include "text/fonts/CMAPMapper.h"

#include <endian.h>

#include <algorithm>
#include <cstring>
#include <optional>
#include <ranges>

namespace morvik::tilano {
namespace {

// Big-endian numbers at any offset. Those that lie outside the bytes are 0.
class TableBytes {
public:
    explicit TableBytes(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    size_t size() const { return m_bytes.size(); }
    // An offset past the end gives an empty view, whose numbers all read as 0.
    TableBytes From(size_t offset) const { return TableBytes(m_bytes.subspan(std::min(offset, size()))); }

    uint32_t U16(size_t offset) const { return be16toh(Load<uint16_t>(offset)); }
    uint32_t U32(size_t offset) const { return be32toh(Load<uint32_t>(offset)); }

private:
    template <class T>
    T Load(size_t offset) const {
        T value = 0;
        if (offset + sizeof value <= size()) {
            // Copied bytewise, since the offset need not be aligned for T.
            std::memcpy(&value, &m_bytes[offset], sizeof value);
        }
        return value;
    }

    std::span<const std::byte> m_bytes;
};

// Of `count` ranges in ascending order, the last that does not start above the character.
template <class StartOf>
std::optional<size_t> FindRange(size_t count, uint32_t character, StartOf startOf) {
    const auto ranges = std::views::iota(uint32_t{0}, static_cast<uint32_t>(count));
    // The range before the first one that starts above the character. With starts 10, 20 and 30,
    // character 25 gives index 1 and character 5 gives none. The caller still has to check the
    // range's end.
    const size_t above = std::ranges::upper_bound(ranges, character, {}, startOf) - ranges.begin();
    return above > 0 ? std::optional(above - 1) : std::nullopt;
}

// Segments of 16-bit characters, as four arrays of 16-bit numbers.
class CMAPFormat4Mapper final : public CMAPMapper {
public:
    // The arrays are located one from another, so the members must stay declared in this order.
    // With 3 segments the ends start at byte 14, the starts at 22 after the padding, the deltas at
    // 28 and the range offsets at 34.
    explicit CMAPFormat4Mapper(TableBytes subtable)
        : m_segmentCount(subtable.U16(kTwiceTheCountAt) / 2),
          m_ends(subtable.From(kHeaderSize)),
          m_starts(m_ends.From(2 * m_segmentCount + kPaddingSize)),
          m_deltas(m_starts.From(2 * m_segmentCount)),
          m_rangeOffsets(m_deltas.From(2 * m_segmentCount)) {}

    // If the last array fits, so do the ones before it, because From would otherwise have left it
    // empty.
    bool IsWhole() const { return m_rangeOffsets.size() >= 2 * m_segmentCount; }

    GlyphIndex unicodeToGlyph(CodePoint codePoint) const override {
        const auto character = static_cast<uint32_t>(codePoint);
        const auto segment = FindRange(m_segmentCount, character, [this](size_t i) { return m_starts.U16(2 * i); });
        if (!segment || character > m_ends.U16(2 * *segment)) {
            return kMissingGlyph;
        }
        const size_t at = 2 * *segment;
        const uint32_t delta = m_deltas.U16(at);
        const uint32_t rangeOffset = m_rangeOffsets.U16(at);  // in bytes from its own place
        if (rangeOffset == 0) {
            // The sum wraps at 16 bits, which lets a delta act as a negative number: character 65
            // with delta 65507 gives 65572, cut to glyph 36.
            return static_cast<uint16_t>(character + delta);
        }
        // Counted from the segment's own entry in the range offsets. For segment 1 starting at
        // character 100 with range offset 8, character 103 is listed at byte 2 + 8 + 6 = 16.
        const uint32_t listed = m_rangeOffsets.U16(at + rangeOffset + 2 * (character - m_starts.U16(at)));
        return listed == kMissingGlyph ? kMissingGlyph : static_cast<uint16_t>(listed + delta);
    }

private:
    static constexpr size_t kTwiceTheCountAt = 6;
    static constexpr size_t kHeaderSize = 14;
    static constexpr size_t kPaddingSize = 2;

    const size_t m_segmentCount;
    const TableBytes m_ends;
    const TableBytes m_starts;
    const TableBytes m_deltas;
    // Runs on to the end of the table, because the glyph lists are read through it as well.
    const TableBytes m_rangeOffsets;
};

// Format 12: groups of consecutive characters with consecutive glyphs.
class CMAPGroupMapper final : public CMAPMapper {
public:
    explicit CMAPGroupMapper(TableBytes subtable)
        : m_groupCount(subtable.U32(kCountAt)), m_groups(subtable.From(kHeaderSize)) {}

    // A group that is cut off does not count: 30 bytes hold 2 groups.
    bool IsWhole() const { return m_groupCount <= m_groups.size() / kGroupSize; }

    GlyphIndex unicodeToGlyph(CodePoint codePoint) const override {
        const auto character = static_cast<uint32_t>(codePoint);
        const auto group = FindRange(m_groupCount, character, [this](size_t i) { return Read(i, kStart); });
        if (!group || character > Read(*group, kEnd)) {
            return kMissingGlyph;
        }
        // A group from 1000 to 1009 with start glyph 50 maps character 1004 to glyph 54.
        return Read(*group, kStartGlyph) + (character - Read(*group, kStart));
    }

private:
    enum Field : size_t { kStart = 0, kEnd = 4, kStartGlyph = 8 };
    static constexpr size_t kGroupSize = 12;
    static constexpr size_t kCountAt = 12;
    static constexpr size_t kHeaderSize = 16;

    uint32_t Read(size_t group, Field field) const { return m_groups.U32(group * kGroupSize + field); }

    const size_t m_groupCount;
    const TableBytes m_groups;
};

enum WindowsEncoding : uint32_t { kBasicPlane = 1, kFullUnicode = 10 };

std::optional<TableBytes> FindSubtable(TableBytes table, WindowsEncoding encoding) {
    constexpr uint32_t kWindows = 3;
    constexpr size_t kCountAt = 2;
    constexpr size_t kHeaderSize = 4;
    constexpr size_t kRecordSize = 8;  // platform, encoding and a 32-bit offset

    for (size_t index = 0; index < table.U16(kCountAt); ++index) {
        const TableBytes record = table.From(kHeaderSize + index * kRecordSize);
        // A count that promises more records than there are bytes runs into short views, which are
        // skipped here.
        if (record.size() >= kRecordSize && record.U16(0) == kWindows && record.U16(2) == encoding) {
            // The offset counts from the start of the table, not from the record.
            return table.From(record.U32(4));
        }
    }
    return std::nullopt;
}

template <class Mapper>
std::unique_ptr<CMAPMapper> CreateIfWhole(TableBytes subtable) {
    auto mapper = std::make_unique<Mapper>(subtable);
    return mapper->IsWhole() ? std::move(mapper) : nullptr;
}

}

std::unique_ptr<CMAPMapper> CMAPMapper::createUnicodeMapper(std::span<const std::byte> table) {
    // Preferred because the basic plane's subtable cannot reach characters above 0xFFFF.
    std::optional<TableBytes> subtable = FindSubtable(TableBytes(table), kFullUnicode);
    if (!subtable) {
        subtable = FindSubtable(TableBytes(table), kBasicPlane);
    }
    // Without a subtable the format is 0, which ends in the default case.
    const uint32_t format = subtable ? subtable->U16(0) : 0;
    switch (format) {
        case 4:
            return CreateIfWhole<CMAPFormat4Mapper>(*subtable);
        case 12:
            return CreateIfWhole<CMAPGroupMapper>(*subtable);
        default:
            return nullptr;
    }
}

}
