/*
 * Writes to an interim file in the target's folder and renames it over the target at the end.
 * Create opens it, without a name if possible, and Commit flushes, syncs, names and renames it in
 * that order. Until the rename an old target stays as it was. The destructor removes an interim
 * name that is still there.
 */
#include "codecs/writing/PendingFile.h"

#include "platform/FollowLinks.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <random>

namespace morvik::platform {
namespace {

// A system call's result in the form of the libraries' results.
int Checked(int result) {
    return result < 0 ? AVERROR(errno) : result;
}

}

std::unique_ptr<PendingFile> PendingFile::Create(const std::string& target) {
    const std::string failure = "Cannot create " + target;
    std::unique_ptr<PendingFile> file(new PendingFile);
    // Otherwise the rename would replace a symbolic link instead of the file that it leads to.
    file->m_target = FollowLinks(target);
    struct stat old{};
    const bool exists = stat(file->m_target.c_str(), &old) == 0;
    if (!file->m_target.has_filename() || (exists && !S_ISREG(old.st_mode))) {
        LogFailure(failure, "not the name of a file");
        return nullptr;
    }

    // In the same folder, because a rename can't cross file systems.
    file->m_interimPath = file->m_target.parent_path() / (".replacing-" + std::to_string(std::random_device()()));
    if (!Succeeded(file->Open(), failure) ||
        !Succeeded(avio_open(&file->m_output, file->Url().c_str(), AVIO_FLAG_WRITE), failure)) {
        return nullptr;
    }
    if (exists) {
        fchmod(file->m_descriptor, old.st_mode & ACCESSPERMS);  // refused by file systems that have no permissions
    }
    return file;
}

int PendingFile::Open() {
    // The dot keeps the path from being empty: for "film.mp4" the folder is ".".
    const auto folder = m_target.parent_path() / ".";
    m_descriptor = open(folder.c_str(), O_WRONLY | O_TMPFILE | O_CLOEXEC, DEFFILEMODE);
    if (m_descriptor < 0) {
        // O_EXCL fails on a name that exists, so no other file is overwritten.
        m_descriptor = open(m_interimPath.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, DEFFILEMODE);
        m_hasInterimName = m_descriptor >= 0;
    }
    return Checked(m_descriptor);
}

// A link cannot replace the target.
int PendingFile::GiveInterimName() {
    m_hasInterimName = m_hasInterimName || linkat(AT_FDCWD, DescriptorPath().c_str(), AT_FDCWD, m_interimPath.c_str(),
                                                  AT_SYMLINK_FOLLOW) == 0;
    return m_hasInterimName ? 0 : AVERROR(errno);
}

PendingFile::~PendingFile() {
    avio_closep(&m_output);
    if (m_descriptor >= 0) {
        close(m_descriptor);
    }
    if (m_hasInterimName) {
        unlink(m_interimPath.c_str());
    }
}

bool PendingFile::Commit() {
    const std::string failure = "Cannot write " + m_target.native();
    avio_flush(m_output);
    // The error must be read before avio_closep clears the pointer. The sync comes before the
    // rename, so that the target's name can't lead to data that never reached the disk.
    const bool isWhole = Succeeded(m_output->error, failure) && Succeeded(avio_closep(&m_output), failure) &&
                         Succeeded(Checked(fsync(m_descriptor)), failure) && Succeeded(GiveInterimName(), failure) &&
                         Succeeded(Checked(rename(m_interimPath.c_str(), m_target.c_str())), failure);
    if (isWhole) {
        m_hasInterimName = false;
    }
    return isWhole;
}

}
