#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <type_traits>

namespace morvik {

// Reads values as they lie in memory from bytes that nobody vouches for, at any alignment. The bytes are borrowed.
// A read that does not fit gives zero or nothing and fails the reader for good, so a whole record can be read
// before Ok() is asked once.
class ByteReader {
public:
    ByteReader() = default;
    explicit ByteReader(std::span<const std::byte> bytes) : m_bytes(bytes) {}
    ByteReader(const void* data, size_t size) : m_bytes(static_cast<const std::byte*>(data), data ? size : 0) {}

    bool Ok() const { return m_ok; }
    // For a value that fitted but makes no sense. Returns false.
    bool Fail() {
        m_ok = false;
        m_position = m_bytes.size();
        return false;
    }

    size_t Position() const { return m_position; }
    size_t Left() const { return m_bytes.size() - m_position; }
    bool AtEnd() const { return Left() == 0; }
    // Ask before making room for a count that came from the bytes.
    bool Fits(uint64_t count, size_t elementSize) const {
        return m_ok && (elementSize == 0 || count <= Left() / elementSize);
    }

    // A view of the next bytes.
    std::span<const std::byte> ReadBytes(uint64_t count) {
        if (!Fits(count, 1)) {
            Fail();
            return {};
        }
        const auto bytes = m_bytes.subspan(m_position, count);
        m_position += count;
        return bytes;
    }

    // `values` are left as they were unless all of them fit.
    template <class T>
    bool ReadArray(T* values, uint64_t count) {
        static_assert(std::is_trivially_copyable_v<T> && !std::is_same_v<T, bool>);
        if (!Fits(count, sizeof(T))) {
            return Fail();
        }
        if (const auto bytes = ReadBytes(count * sizeof(T)); !bytes.empty()) {
            std::memcpy(static_cast<void*>(values), bytes.data(), bytes.size());
        }
        return true;
    }

    template <class T>
    bool Read(T& value) {
        return ReadArray(&value, 1);
    }

    // One byte; all but 0 are true.
    bool Read(bool& value) {
        if (const auto byte = Read<uint8_t>(); m_ok) {
            value = byte != 0;
        }
        return m_ok;
    }

    template <class T>
    T Read() {
        T value{};
        Read(value);
        return value;
    }

    bool Skip(uint64_t count) {
        ReadBytes(count);
        return m_ok;
    }

    // Skips to the next position that is a multiple of `alignment`.
    bool Align(size_t alignment) { return Skip((alignment - m_position % alignment) % alignment); }

private:
    std::span<const std::byte> m_bytes;
    size_t m_position = 0;
    bool m_ok = true;
};

}
