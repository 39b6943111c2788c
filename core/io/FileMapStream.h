#pragma once

#include "core/io/Stream.h"
#include "core/memory/ScopedPointer.h"
#include "core/text/StringEncoded.h"

#include <cstddef>
#include <span>

namespace morvik {

// A read-only stream whose bytes can be parsed in place.
class IFileMapStream : public Stream {
public:
    // Null while closed.
    virtual const uint8_t* GetBuffer() const = 0;
    virtual bool Open(const String& path) = 0;

    std::span<const std::byte> GetBytes() const {
        const uint8_t* buffer = GetBuffer();
        return std::as_bytes(std::span(buffer, buffer ? GetLength() : 0));
    }
};

// Maps a whole file. An empty file cannot be opened.
class FileMapStream : public IFileMapStream {
public:
    ~FileMapStream() override { FileMapStream::Close(); }

    const uint8_t* GetBuffer() const override { return static_cast<const uint8_t*>(m_mapping); }
    bool Open(const String& path) override;

    using Stream::Read;
    uint32_t Read(void* destination, uint32_t count) override;
    bool Seek(int64_t offset, SeekOrigin origin) override { return SeekInMemory(offset, origin); }
    void Close() override;

private:
    void* m_mapping = nullptr;
};

// A closed stream.
ScopedPointer<IFileMapStream> CreateFileMapStream();

}
