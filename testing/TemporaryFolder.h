#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace morvik::test {

// A new, empty folder that goes away with all it holds when this object does.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& Path() const { return m_path; }
    std::filesystem::path operator/(const std::filesystem::path& name) const { return m_path / name; }

    // Makes the file, and the folders on the way to it. Returns its whole path.
    std::filesystem::path Write(const std::filesystem::path& name, std::string_view bytes) const;

    // Empty when there is no such file.
    std::string Read(const std::filesystem::path& name) const;

private:
    std::filesystem::path m_path;
};

}
