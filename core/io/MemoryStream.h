#pragma once

#include "core/io/Stream.h"

namespace morvik {

// A stream over a buffer of its own that grows, or a read-only one over bytes that the caller keeps alive.
class MemoryStream : public Stream {
public:
    MemoryStream() { m_canRead = m_canSeek = m_canWrite = true; }
    MemoryStream(const void* data, uint32_t length) { Set(data, length); }
    MemoryStream(const void* data, uint32_t offset, uint32_t length)
        : MemoryStream(static_cast<const uint8_t*>(data) + offset, length) {}
    ~MemoryStream() override { MemoryStream::Close(); }

    // Borrows the bytes.
    void Set(const void* data, uint32_t length);
    // Sets the length; new bytes are 0. False for borrowed bytes, and when memory is short.
    bool Allocate(uint32_t length);

    // Valid until the stream grows.
    const uint8_t* GetBuffer() const { return m_borrowed ? m_borrowed : m_owned; }

    using Stream::Read;
    uint32_t Read(void* destination, uint32_t count) override;
    bool Seek(int64_t offset, SeekOrigin origin) override { return SeekInMemory(offset, origin); }
    uint32_t Write(const void* source, uint32_t count) override;
    void Close() override;

private:
    bool Reserve(uint32_t length);

    const uint8_t* m_borrowed = nullptr;
    uint8_t* m_owned = nullptr;
    uint32_t m_capacity = 0;
};

}
