#pragma once

#include "core/memory/Buffer.h"
#include "core/memory/Ref.h"

#include <span>

namespace morvik {

// A blob of bytes as a value: copies share the bytes until one of them writes. Copies may go to other threads.
class Binary {
public:
    Binary() = default;

    // Borrows the bytes: they must outlive this and all its copies, or EnsureBufferOwned must be called first.
    Binary(const void* data, size_t length) { Assign(data, length); }

    // Null when empty.
    const uint8_t* Pointer() const { return m_buffer ? m_buffer->Pointer() : nullptr; }
    size_t Length() const { return m_buffer ? m_buffer->Length() : 0; }
    bool IsEmpty() const { return Length() == 0; }
    std::span<const std::byte> Bytes() const { return std::as_bytes(std::span(Pointer(), Length())); }

    const uint8_t* data() const { return Pointer(); }
    size_t size() const { return Length(); }
    bool empty() const { return IsEmpty(); }
    const uint8_t* begin() const { return Pointer(); }
    const uint8_t* end() const { return Pointer() + Length(); }

    // Makes the bytes private first. Null when empty or without memory.
    uint8_t* WritablePointer();

    // Resizes a private block; new bytes are not initialised. False, with nothing changed, without memory.
    bool Allocate(size_t length, ShrinkPolicy shrink = ShrinkPolicy::Exact, CopyPolicy copy = CopyPolicy::KeepContents);

    // Borrows the bytes, as the constructor does.
    void Assign(const void* data, size_t length);

    // Takes a copy of the bytes. False, with nothing changed, for a null or empty source and without memory.
    bool Copy(const void* data, size_t length);

    // Gives shared or borrowed bytes a private copy.
    bool EnsureBufferOwned() { return Allocate(Length()); }

    void Zero();
    void Clear() { m_buffer.reset(); }

    bool operator==(const Binary& other) const;

private:
    Ref<Buffer_Referenced<uint8_t>> m_buffer;  // null stands for an empty one
};

template <>
inline constexpr bool isRelocatable<Binary> = true;

}
