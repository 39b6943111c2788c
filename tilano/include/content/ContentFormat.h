#pragma once

// The layout of content files (scenes, libraries, the shader cache): a header, then a tree of records.
// Everything is little-endian and aligned to four bytes, so that a mapped file is read in place.

#include "core/math/RoundUp.h"
#include "core/text/NameHash.h"

#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>
#include <type_traits>

namespace morvik::tilano {

static_assert(std::endian::native == std::endian::little, "content is read and written as it lies in memory");

// Names a record. Files hold only the hash of a name; a literal is hashed while compiling.
class Tag {
public:
    constexpr Tag(uint32_t hash) : m_hash(hash) {}
    template <size_t N>
    consteval Tag(const char (&name)[N]) : m_hash(NameHash(name)) {}

    constexpr uint32_t Hash() const { return m_hash; }
    constexpr bool operator==(const Tag&) const = default;

private:
    uint32_t m_hash;
};

struct ContentHeader {
    static constexpr uint32_t kMagic = 0x746C6E21;  // "!nlt"
    static constexpr uint32_t kFirstStampWithRevision = 4;
    static constexpr uint32_t kOldestReadableStamp = 19;

    uint32_t magic = 0;
    uint32_t versionStamp = 0;
    uint32_t revision = 0;
};
static_assert(sizeof(ContentHeader) == 12);

// The head of a record. Its payload follows, padded with zeros to the alignment.
struct tilanoNode {
    enum Type : uint32_t {
        Element = 1,    // the payload is more records
        Attribute = 2,  // the payload is a value
    };

    static constexpr size_t kAlignment = 4;
    static constexpr size_t kLargestPayload = 0x7FFFFFFF;

    static constexpr size_t Padded(size_t size) { return RoundUp(size, kAlignment); }

    std::span<const std::byte> Payload() const { return {reinterpret_cast<const std::byte*>(this + 1), size}; }

    uint32_t type = 0;
    uint32_t size = 0;  // of the payload, without its padding
    uint32_t tag = 0;
};
static_assert(sizeof(tilanoNode) == 12);

// A value that is stored as it lies in memory. It must have a fixed width and no padding.
template <typename T>
concept PlainValue = std::is_trivially_copyable_v<T> && !std::is_pointer_v<T> && !std::is_array_v<T>;

}
