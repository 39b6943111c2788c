/*
 * Opens, reads and writes system files so that a call cut short by a signal starts again, and a
 * partial write goes on from where it stopped. A failed open leaves -1, the closed state.
 */
#include "core/io/FileDescriptor.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>

namespace morvik {
namespace {

template <class Call>
auto RepeatWhileInterrupted(Call call) {
    auto result = call();
    while (result < 0 && errno == EINTR) {
        result = call();
    }
    return result;
}

}

FileDescriptor::FileDescriptor(const std::string& systemPath, int flags, mode_t permissions)
    : m_descriptor(RepeatWhileInterrupted([&] { return open(systemPath.c_str(), flags | O_CLOEXEC, permissions); })) {}

ssize_t FileDescriptor::Read(void* destination, size_t count) {
    return RepeatWhileInterrupted([&] { return read(m_descriptor, destination, count); });
}

bool FileDescriptor::Write(const void* source, size_t count) {
    const auto* next = static_cast<const std::byte*>(source);
    while (count > 0) {
        const ssize_t written = RepeatWhileInterrupted([&] { return write(m_descriptor, next, count); });
        // Zero counts as failure, or a write without progress would loop for ever.
        if (written <= 0) {
            return false;
        }
        next += written;
        count -= static_cast<size_t>(written);
    }
    return true;
}

bool FileDescriptor::Close() {
    // Cleared before the call, so a descriptor is given up once, even if close fails.
    return !IsOpen() || close(std::exchange(m_descriptor, kClosed)) == 0;
}

}
