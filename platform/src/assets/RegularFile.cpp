/*
 * Opens a path, keeps the descriptor only if it belongs to a regular file, and reads by explicit
 * position, so that reads never move the descriptor's file offset.
 */
#include "assets/RegularFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

namespace morvik::platform {

std::unique_ptr<RegularFile> RegularFile::Open(const std::string& path) {
    // Without O_NONBLOCK, opening a pipe that has no writer would block here, before its type can
    // be checked.
    const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (descriptor < 0) {
        return nullptr;
    }
    // Owns the descriptor from here on, so the early return below closes it.
    std::unique_ptr<RegularFile> file(new RegularFile(descriptor));
    struct stat status;
    if (fstat(descriptor, &status) != 0 || !S_ISREG(status.st_mode)) {
        return nullptr;
    }
    file->m_size = status.st_size;
    return file;
}

RegularFile::~RegularFile() {
    close(m_descriptor);
}

ssize_t RegularFile::Read(off_t position, void* destination, size_t count) const {
    return TEMP_FAILURE_RETRY(pread(m_descriptor, destination, count, position));
}

}
