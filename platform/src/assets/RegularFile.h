#pragma once

#include <sys/types.h>

#include <memory>
#include <string>

namespace morvik::platform {

// A file that is open for reading.
class RegularFile {
public:
    // Null for anything but a regular file: a pipe or a device could make its reader wait for ever.
    static std::unique_ptr<RegularFile> Open(const std::string& path);

    ~RegularFile();
    RegularFile(const RegularFile&) = delete;
    RegularFile& operator=(const RegularFile&) = delete;

    int Descriptor() const { return m_descriptor; }
    off_t Size() const { return m_size; }

    // The number of bytes read: 0 at the end, negative on an error.
    ssize_t Read(off_t position, void* destination, size_t count) const;

private:
    explicit RegularFile(int descriptor) : m_descriptor(descriptor) {}

    int m_descriptor;
    off_t m_size = 0;
};

}
