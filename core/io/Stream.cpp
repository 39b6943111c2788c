/*
 * Supplies the default behaviour of a stream that can do nothing, and the shared arithmetic for
 * streams whose bytes lie in memory. A derived class overrides what it supports; the read at an
 * offset is built from its Seek and plain Read, and so moves the position. The two memory helpers
 * share m_position and m_length and keep the position at or below the length.
 */
#include "core/io/Stream.h"

#include <algorithm>
#include <cstring>

namespace morvik {

uint32_t Stream::Read(void* /*destination*/, uint32_t /*count*/) {
    return 0;
}

uint32_t Stream::Read(void* destination, uint32_t offset, uint32_t count) {
    if (!destination || count == 0 || !CanRead() || !CanSeek()) {
        return 0;
    }
    // Even when the position says it is there: a file that was opened at its end reports 0.
    return Seek(offset, SeekOrigin::Begin) ? Read(destination, count) : 0;
}

bool Stream::Seek(int64_t /*offset*/, SeekOrigin /*origin*/) {
    return false;
}

uint32_t Stream::Write(const void* /*source*/, uint32_t /*count*/) {
    return 0;
}

void Stream::Close() {
    m_length = m_position = 0;
    m_canRead = m_canSeek = m_canWrite = false;
}

uint32_t Stream::ReadFromMemory(const uint8_t* bytes, void* destination, uint32_t count) {
    if (!destination || m_position >= m_length) {
        return 0;
    }
    count = std::min(count, m_length - m_position);
    std::memcpy(destination, bytes + m_position, count);
    m_position += count;
    return count;
}

bool Stream::SeekInMemory(int64_t offset, SeekOrigin origin) {
    int64_t base = 0;
    switch (origin) {
        case SeekOrigin::Begin:
            break;
        case SeekOrigin::Current:
            base = m_position;
            break;
        case SeekOrigin::End:
            base = m_length;
            break;
        default:
            return true;
    }
    // Compares with the room on either side, so base + offset cannot overflow: at position 8 of
    // 10, offsets from -8 to 2 pass and INT64_MAX is refused.
    if (offset < -base || offset > m_length - base) {
        return false;
    }
    m_position = static_cast<uint32_t>(base + offset);
    return true;
}

}
