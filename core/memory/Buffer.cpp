/*
 * Manages a block that is either owned, and then comes from realloc and goes back through free, or
 * borrowed. Pointer, length and ownership flag change together, and an empty buffer is a null
 * pointer, length 0 and owned. Allocate turns borrowed units into owned ones; Copy fills a second
 * buffer and swaps.
 */
#include "core/memory/Buffer.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace morvik {

template <class T>
bool Buffer_NoRef<T>::Allocate(size_t length, ShrinkPolicy shrink, CopyPolicy copy) {
    // With 100 owned units, a request for 40 with KeepLarger changes nothing, and Length stays
    // 100.
    if (m_owned && (length == m_length || (length < m_length && shrink == ShrinkPolicy::KeepLarger))) {
        return true;
    }
    if (length == 0) {
        FreeMemory();
        return true;
    }
    // The length is stored in 32 bits and would be cut off.
    if (length > UINT32_MAX) {
        return false;
    }

    const bool keep = copy == CopyPolicy::KeepContents;
    // Only an owned block may go to realloc, and it is worth doing only if the contents count. A
    // null pointer makes realloc a plain allocation.
    const bool inPlace = m_owned && keep;
    auto* block = static_cast<T*>(std::realloc(inPlace ? m_data : nullptr, length * sizeof(T)));
    if (!block) {
        return false;
    }
    if (!inPlace) {
        // Five borrowed units grown to eight: five are copied, three stay uninitialised. The copy
        // must come before the old block is freed.
        std::copy_n(m_data, keep ? std::min<size_t>(length, m_length) : 0, block);
        FreeMemory();
    }
    m_data = block;
    m_length = static_cast<uint32_t>(length);
    return true;
}

template <class T>
bool Buffer_NoRef<T>::Copy(const T* source, size_t length, ShrinkPolicy shrink) {
    const bool keepLarger = m_owned && shrink == ShrinkPolicy::KeepLarger;
    Buffer_NoRef copy;  // filled beside this buffer, in which the source may lie
    if (!source || length == 0 || !copy.Allocate(keepLarger ? std::max<size_t>(length, m_length) : length)) {
        return false;
    }
    std::copy_n(source, length, copy.m_data);
    // With KeepLarger, 4 units copied over 10 owned ones replace the first 4 and keep the other 6.
    if (copy.m_length > length) {
        std::copy(m_data + length, m_data + m_length, copy.m_data + length);
    }
    Swap(copy);
    return true;
}

template <class T>
void Buffer_NoRef<T>::Assign(const T* data, size_t length) {
    // Runs first, so the new units must not lie in the block this buffer owns.
    FreeMemory();
    if (data && length > 0 && length <= UINT32_MAX) {
        // The const is dropped only for storage; the flag below makes WritablePointer copy before
        // anything is written.
        m_data = const_cast<T*>(data);
        m_length = static_cast<uint32_t>(length);
        m_owned = false;
    }
}

template <class T>
void Buffer_NoRef<T>::FreeMemory() {
    if (m_owned) {
        std::free(m_data);
    }
    m_data = nullptr;
    m_length = 0;
    // An empty buffer counts as owned, so nothing tries to copy from it.
    m_owned = true;
}

template <class T>
void Buffer_NoRef<T>::Swap(Buffer_NoRef& other) noexcept {
    std::swap(m_data, other.m_data);
    std::swap(m_length, other.m_length);
    std::swap(m_owned, other.m_owned);
}

template <class T>
bool Buffer_NoRef<T>::operator==(const Buffer_NoRef& other) const {
    return m_length == other.m_length &&
           (m_data == other.m_data || std::equal(m_data, m_data + m_length, other.m_data));
}

// The member bodies are visible only here, so a further unit type needs its own line, and must be
// one that realloc may move bytewise.
template class Buffer_NoRef<char>;
template class Buffer_NoRef<char16_t>;
template class Buffer_NoRef<uint8_t>;

}
