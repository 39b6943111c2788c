/*
 * Maps a file read-only into memory and serves reads from the mapping. Open checks and locks the
 * file through a descriptor that lives only for that call; the mapping stays valid after it
 * closes. The new state is stored once the mapping exists, so a failed Open leaves the stream
 * closed, except that an empty path returns before the earlier file is closed.
 */
#include "core/io/FileMapStream.h"

#include "core/diagnostics/Trace.h"
#include "core/io/FileDescriptor.h"
#include "core/io/SystemPath.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>

#include <cerrno>
#include <system_error>

namespace morvik {
namespace {

// Fails while another process has locked the file to write it. Closing the file gives the lock up.
bool LockForReading(const FileDescriptor& file) {
    // A zero start and length cover the whole file, and F_SETLK fails at once instead of waiting.
    struct flock wholeFile = {.l_type = F_RDLCK, .l_whence = SEEK_SET};
    return fcntl(file.Get(), F_SETLK, &wholeFile) == 0;
}

}

bool FileMapStream::Open(const String& path) {
    if (path.empty()) {
        return false;
    }
    Close();
    const FileDescriptor file(ToSystemPath(path), O_RDONLY | O_NONBLOCK);  // a pipe would wait for its writer
    struct stat status{};
    if (!file.IsOpen() || !LockForReading(file) || fstat(file.Get(), &status) != 0 || status.st_size > kMaxLength) {
        return false;
    }
    const auto length = static_cast<uint32_t>(status.st_size);
    // A length of 0 makes mmap fail, which is how an empty file is refused.
    void* mapping = mmap(nullptr, length, PROT_READ, MAP_SHARED, file.Get(), 0);
    if (mapping == MAP_FAILED) {
        const int error = errno;
        Debug::Trace(TraceLevel::Error, "Failed to open:%s - mmap err(%d):%s\n", path, error,
                     std::generic_category().message(error));
        return false;
    }
    m_mapping = mapping;
    m_length = length;
    m_canRead = m_canSeek = true;
    return true;
}

uint32_t FileMapStream::Read(void* destination, uint32_t count) {
    return ReadFromMemory(GetBuffer(), destination, count);
}

void FileMapStream::Close() {
    if (m_mapping) {
        // munmap needs the mapped length, so this comes before the base class closes.
        munmap(std::exchange(m_mapping, nullptr), m_length);
    }
    Stream::Close();
}

ScopedPointer<IFileMapStream> CreateFileMapStream() {
    return ScopedPointer<IFileMapStream>(new FileMapStream);
}

}
