#pragma once

#include "core/memory/Referenced.h"

#include <cstddef>
#include <cstdint>

namespace morvik {

enum class ShrinkPolicy { Exact = 0, KeepLarger = 1 };
enum class CopyPolicy { KeepContents = 0, Discard = 1 };

// A block of units (char, char16_t or uint8_t), either its own or borrowed. Borrowed memory is never written or freed.
// Whatever needs memory returns false, and changes nothing, when there is none.
template <class T>
class Buffer_NoRef {
public:
    Buffer_NoRef() = default;
    Buffer_NoRef(Buffer_NoRef&& other) noexcept { Swap(other); }
    ~Buffer_NoRef() { FreeMemory(); }

    Buffer_NoRef& operator=(Buffer_NoRef other) noexcept {
        Swap(other);
        return *this;
    }

    const T* Pointer() const { return m_data; }
    size_t Length() const { return m_length; }

    // Null when the buffer is empty or its borrowed units cannot be copied.
    T* WritablePointer() { return m_owned || EnsureOwned() ? m_data : nullptr; }

    // Afterwards the buffer owns that many units, or more with KeepLarger. New units are not initialised.
    bool Allocate(size_t length, ShrinkPolicy shrink = ShrinkPolicy::Exact, CopyPolicy copy = CopyPolicy::KeepContents);

    // False for a null or empty source.
    bool Copy(const T* source, size_t length, ShrinkPolicy shrink = ShrinkPolicy::Exact);

    // Borrows the caller's units.
    void Assign(const T* data, size_t length);

    bool EnsureOwned() { return Allocate(m_length); }
    void FreeMemory();
    void Swap(Buffer_NoRef& other) noexcept;

    bool operator==(const Buffer_NoRef& other) const;

private:
    T* m_data = nullptr;
    uint32_t m_length = 0;
    bool m_owned = true;
};

// The storage that the copies of a string or a Binary share.
template <class T>
class Buffer_Referenced final : public Referenced, public Buffer_NoRef<T> {};

extern template class Buffer_NoRef<char>;
extern template class Buffer_NoRef<char16_t>;
extern template class Buffer_NoRef<uint8_t>;

}
