#pragma once

#include "codecs/Libav.h"

#include <filesystem>
#include <string>

namespace morvik::platform {

// A file that is written beside its target and takes that name only when it is whole. Otherwise it is deleted.
// Where the file system allows, it has no name at all until then, so that a process may end at any moment.
class PendingFile {
public:
    // Null, with a message in the log, when it can't be made, or something else than a file has the target's name.
    static std::unique_ptr<PendingFile> Create(const std::string& target);
    ~PendingFile();
    PendingFile(const PendingFile&) = delete;
    PendingFile& operator=(const PendingFile&) = delete;

    // It remembers a failed write.
    AVIOContext* Output() const { return m_output; }
    // By this the libraries can read what is written so far.
    std::string Url() const { return "file:" + DescriptorPath(); }

    // Once. False, with a message in the log, when any write has failed.
    bool Commit();

private:
    PendingFile() = default;

    int Open();
    int GiveInterimName();
    std::string DescriptorPath() const { return "/proc/self/fd/" + std::to_string(m_descriptor); }

    std::filesystem::path m_target;
    std::filesystem::path m_interimPath;
    bool m_hasInterimName = false;
    int m_descriptor = -1;
    AVIOContext* m_output = nullptr;
};

}
