/*
 * Keeps a stream's bytes in memory, either borrowed for reading or in an owned buffer that grows
 * as it is written. Write asks Allocate for length, which asks Reserve for room; when memory is
 * short, the content, length and position stay as they were. Closing frees only the owned buffer.
 */
#include "core/io/MemoryStream.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace morvik {

void MemoryStream::Set(const void* data, uint32_t length) {
    MemoryStream::Close();
    m_borrowed = static_cast<const uint8_t*>(data);
    m_length = data ? length : 0;
    m_canRead = m_canSeek = true;
}

bool MemoryStream::Allocate(uint32_t length) {
    if (m_borrowed || !Reserve(length)) {
        return false;
    }
    if (length > m_length) {
        // Also clears old bytes that a shrink left in the buffer.
        std::memset(m_owned + m_length, 0, length - m_length);
    }
    m_length = length;
    m_position = std::min(m_position, length);
    m_canWrite = true;
    return true;
}

uint32_t MemoryStream::Read(void* destination, uint32_t count) {
    return ReadFromMemory(GetBuffer(), destination, count);
}

uint32_t MemoryStream::Write(const void* source, uint32_t count) {
    // Compared by subtraction, as m_position + count could wrap.
    if (!m_canWrite || !source || count == 0 || count > kMaxLength - m_position) {
        return 0;
    }
    const uint32_t end = m_position + count;
    if (end > m_length && !Allocate(end)) {
        return 0;
    }
    std::memcpy(m_owned + m_position, source, count);
    m_position = end;
    return count;
}

void MemoryStream::Close() {
    std::free(m_owned);
    m_owned = nullptr;
    m_borrowed = nullptr;
    m_capacity = 0;
    Stream::Close();
}

bool MemoryStream::Reserve(uint32_t length) {
    constexpr uint32_t kSmallestStep = 4096;
    if (length <= m_capacity) {
        return true;
    }
    if (length > kMaxLength) {
        return false;
    }
    // Grows by at least 4096: from 4096, a length of 5000 gives 8192 and one of 10000 gives 14096.
    const uint32_t capacity = m_capacity + (length - m_capacity < kSmallestStep ? kSmallestStep : length);
    void* grown = std::realloc(m_owned, capacity);
    // realloc leaves the old block alone when it fails, so m_owned stays valid.
    if (!grown) {
        return false;
    }
    m_owned = static_cast<uint8_t*>(grown);
    m_capacity = capacity;
    return true;
}

}
