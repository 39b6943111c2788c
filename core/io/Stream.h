#pragma once

#include <cstdint>
#include <type_traits>

namespace morvik {

enum class SeekOrigin : int { Begin, Current, End };

// Bytes to read or write, less than 2 GB of them. Failure is a result of 0 or false. One thread at a time.
class Stream {
public:
    static constexpr uint32_t kMaxLength = INT32_MAX;

    Stream() = default;
    Stream(const Stream&) = delete;
    Stream& operator=(const Stream&) = delete;
    virtual ~Stream() = default;

    virtual uint32_t GetLength() const { return m_length; }
    virtual uint32_t GetPosition() const { return m_position; }
    virtual bool CanRead() const { return m_canRead; }
    virtual bool CanSeek() const { return m_canSeek; }
    virtual bool CanWrite() const { return m_canWrite; }

    // Both return the bytes read: fewer than `count` at the end.
    virtual uint32_t Read(void* destination, uint32_t count);
    virtual uint32_t Read(void* destination, uint32_t offset, uint32_t count);
    virtual bool Seek(int64_t offset, SeekOrigin origin);
    virtual uint32_t Write(const void* source, uint32_t count);
    virtual void Close();

protected:
    // Reading and seeking for a stream whose bytes all lie in memory.
    uint32_t ReadFromMemory(const uint8_t* bytes, void* destination, uint32_t count);
    bool SeekInMemory(int64_t offset, SeekOrigin origin);

    uint32_t m_length = 0;
    uint32_t m_position = 0;
    bool m_canRead = false;
    bool m_canSeek = false;
    bool m_canWrite = false;
};

// Writes a value as it lies in memory. True when all of it was written.
template <class T>
    requires std::is_trivially_copyable_v<T>
bool WriteToStream(Stream& stream, const T& value) {
    return stream.Write(&value, sizeof(T)) == sizeof(T);
}

}
