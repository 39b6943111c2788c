/*
 * Reads and writes a file at the offset that the system keeps for the descriptor, while m_position
 * is counted alongside. Open turns the mode into system flags and a starting offset, and checks
 * the file before storing anything. A failure therefore leaves the stream closed, unless the path
 * was empty, when the earlier file stays open.
 */
#include "core/io/FileStream.h"

#include "core/io/SystemPath.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace morvik {
namespace {

struct Opening {
    int flags;
    bool atEnd = false;
};

// Create has no O_TRUNC, so writing 3 bytes over a file of 10 leaves the last 7 as they were. A
// value outside the enum opens for reading.
Opening OpeningFor(FileMode mode) {
    switch (mode) {
        case FileMode::Append:
            return {.flags = O_WRONLY | O_APPEND, .atEnd = true};
        case FileMode::AppendOrCreate:
            return {.flags = O_WRONLY | O_CREAT | O_APPEND, .atEnd = true};
        case FileMode::CreateNew:
            return {.flags = O_WRONLY | O_CREAT | O_EXCL};
        case FileMode::Create:
            return {.flags = O_WRONLY | O_CREAT};
        case FileMode::WriteAtEnd:
            return {.flags = O_WRONLY | O_CREAT, .atEnd = true};
        case FileMode::ReadWrite:
            return {.flags = O_RDWR};
        case FileMode::ReadWriteAtEnd:
            return {.flags = O_RDWR | O_CREAT, .atEnd = true};
        case FileMode::Truncate:
            return {.flags = O_WRONLY | O_TRUNC};
        case FileMode::Read:
        default:
            return {.flags = O_RDONLY};
    }
}

int WhenceOf(SeekOrigin origin) {
    switch (origin) {
        case SeekOrigin::Current:
            return SEEK_CUR;
        case SeekOrigin::End:
            return SEEK_END;
        case SeekOrigin::Begin:
        default:
            return SEEK_SET;
    }
}

}

bool FileStream::Open(const String& path, FileMode mode) {
    if (path.empty()) {
        return false;
    }
    Close();
    const auto [flags, atEnd] = OpeningFor(mode);
    const std::string systemPath = flags & O_CREAT ? ToSystemPathForCreating(path) : ToSystemPath(path);
    FileDescriptor file(systemPath, flags | O_NONBLOCK, ACCESSPERMS);  // a pipe would wait for its other end
    struct stat status{};
    // Folders are refused here because a read-only open of one succeeds. The size is checked
    // before it is narrowed to 32 bits.
    if (!file.IsOpen() || fstat(file.Get(), &status) != 0 || S_ISDIR(status.st_mode) || status.st_size > kMaxLength) {
        return false;
    }
    // Pipes cannot seek, so they are refused here.
    if (lseek(file.Get(), 0, atEnd ? SEEK_END : SEEK_SET) < 0) {
        return false;
    }
    m_file = std::move(file);
    // The size was taken after the open, so it is 0 in Truncate mode.
    m_length = static_cast<uint32_t>(status.st_size);
    // The access mode is a field to compare, not a bit to test: O_RDONLY is 0.
    m_canRead = (flags & O_ACCMODE) != O_WRONLY;
    m_canWrite = (flags & O_ACCMODE) != O_RDONLY;
    m_canSeek = true;
    return true;
}

bool FileStream::Truncate() {
    // Asks the system for the offset, as m_position is 0 after opening at the end.
    return m_canWrite && ftruncate(m_file.Get(), lseek(m_file.Get(), 0, SEEK_CUR)) == 0;
}

uint32_t FileStream::Read(void* destination, uint32_t count) {
    const ssize_t bytesRead = m_file.Read(destination, count);
    // The end of the file and a failure both give 0, with the position unmoved.
    if (bytesRead <= 0) {
        return 0;
    }
    m_position += static_cast<uint32_t>(bytesRead);
    return static_cast<uint32_t>(bytesRead);
}

bool FileStream::Seek(int64_t offset, SeekOrigin origin) {
    const off_t reached = lseek(m_file.Get(), offset, WhenceOf(origin));
    if (reached < 0) {
        return false;
    }
    m_position = static_cast<uint32_t>(reached);
    return true;
}

uint32_t FileStream::Write(const void* source, uint32_t count) {
    if (!m_file.Write(source, count)) {
        return 0;
    }
    m_position += count;
    return count;
}

void FileStream::Close() {
    m_file.Close();
    Stream::Close();
}

ScopedPointer<IFileStream> CreateFileStream() {
    return ScopedPointer<IFileStream>(new FileStream);
}

}
