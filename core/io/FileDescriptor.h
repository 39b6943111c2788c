#pragma once

#include <sys/types.h>

#include <cstddef>
#include <string>
#include <utility>

namespace morvik {

// Owns an open file of the system. Interrupted and short calls are repeated; child processes do not inherit it.
class FileDescriptor {
public:
    FileDescriptor() = default;
    // `systemPath` goes to the system as it is. `permissions` are those of a file that the flags create.
    FileDescriptor(const std::string& systemPath, int flags, mode_t permissions = 0);
    FileDescriptor(FileDescriptor&& other) noexcept : m_descriptor(std::exchange(other.m_descriptor, kClosed)) {}
    FileDescriptor& operator=(FileDescriptor other) noexcept {
        std::swap(m_descriptor, other.m_descriptor);
        return *this;
    }
    ~FileDescriptor() { Close(); }

    bool IsOpen() const { return m_descriptor != kClosed; }
    int Get() const { return m_descriptor; }

    // The bytes read, 0 at the end, negative on failure.
    ssize_t Read(void* destination, size_t count);
    // False unless all were written.
    bool Write(const void* source, size_t count);
    // False when the system reports only now that written bytes were lost.
    bool Close();

private:
    static constexpr int kClosed = -1;

    int m_descriptor = kClosed;
};

}
