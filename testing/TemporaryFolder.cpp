/*
 * Makes a folder of a unique name under the system's temporary one, and removes the whole tree at
 * the end. Failing to make the folder or to write a file throws, while failing to remove it is
 * ignored.
 */
#include "testing/TemporaryFolder.h"

#include <cerrno>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <system_error>

namespace morvik::test {

TemporaryFolder::TemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "morvik-XXXXXX";
    // Replaces the six X in place, so name is the real path only after this call.
    if (!mkdtemp(name.data())) {
        throw std::system_error(errno, std::generic_category(), name);
    }
    m_path = name;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(m_path, ignored);
}

std::filesystem::path TemporaryFolder::Write(const std::filesystem::path& name, std::string_view bytes) const {
    const auto path = m_path / name;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream file(path, std::ios::binary);
    // If the open has already failed, this line throws at once.
    file.exceptions(std::ios::failbit | std::ios::badbit);
    // The flush brings out write errors here; the stream's destructor would swallow them.
    file << bytes << std::flush;
    return path;
}

std::string TemporaryFolder::Read(const std::filesystem::path& name) const {
    std::ifstream file(m_path / name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

}
