/*
 * Turns the program's paths into system paths and runs file and folder operations on them,
 * reporting failure by the result. The std::filesystem calls that ask about files take an error
 * code, so that a missing file is an answer and not an exception. Copying goes through
 * ReplaceFile, so a regular destination changes only after the whole source has been read and
 * written.
 */
#include "core/io/FileUtilities.h"

#include "core/diagnostics/Trace.h"
#include "core/io/Path.h"
#include "core/io/ReplaceFile.h"
#include "core/io/SystemPath.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <charconv>
#include <filesystem>
#include <vector>

namespace morvik {
namespace {

namespace fs = std::filesystem;

std::string ToSystemFolder(const String& path) {
    return ToSystemPath(ConvertFilePathToUnix(path));
}

bool CopyBytes(FileDescriptor& source, FileDescriptor& destination) {
    constexpr size_t kBlockSize = 64 * 1024;
    std::vector<std::byte> block(kBlockSize);
    ssize_t count = 0;
    while ((count = source.Read(block.data(), block.size())) > 0) {
        if (!destination.Write(block.data(), static_cast<size_t>(count))) {
            return false;
        }
    }
    // A negative count is a failed read, and a copy cut short by it must not replace the
    // destination.
    return count == 0;
}

}

bool FileExists(const String& path) {
    struct stat status{};
    // stat follows links, so a link to nothing counts as missing.
    return stat(ToSystemPath(path).c_str(), &status) == 0;
}

bool DeleteFile(const String& path) {
    return unlink(ToSystemPath(path).c_str()) == 0;
}

bool CopyFile(const String& source, const String& destination, bool failIfExists) {
    if (failIfExists && FileExists(destination)) {
        return false;
    }
    const std::string sourcePath = ToSystemPath(source);
    std::error_code missing;
    const bool isFile = fs::is_regular_file(sourcePath, missing);  // a pipe might never end
    // Comparing the files and not their names also catches a link to the source. A destination
    // that does not exist gives false, and the copy goes on.
    if (!isFile || fs::equivalent(sourcePath, ToSystemPath(destination), missing)) {
        return false;
    }
    FileDescriptor original(sourcePath, O_RDONLY);
    return original.IsOpen() &&
           ReplaceFile(destination, [&](FileDescriptor& copy) { return CopyBytes(original, copy); });
}

bool ChangeFilePermission(const String& path, const String& mode) {
    constexpr int kOctal = 8;
    const std::string digits = mode.ToStdString();
    const char* end = digits.data() + digits.size();
    mode_t bits = 0;
    const auto [stop, error] = std::from_chars(digits.data(), end, bits, kOctal);
    // "644" gives 6*64 + 4*8 + 4 = 420. "648" stops at the 8, before the end, and is refused, as
    // is an empty text; "10000" is 4096, one above ALLPERMS.
    return error == std::errc() && stop == end && bits <= ALLPERMS && chmod(ToSystemPath(path).c_str(), bits) == 0;
}

bool CreateDirectory(const String& path) {
    return mkdir(ToSystemFolder(path).c_str(), ACCESSPERMS) == 0;
}

bool CreateDirectoryRecursive(const String& path) {
    if (path.empty()) {
        return true;
    }
    const std::string folder = ToSystemFolder(path);
    std::error_code error;
    fs::create_directories(folder, error);  // a level that another thread makes meanwhile is no error
    // The answer comes from the folder itself, not from the error above.
    return fs::is_directory(folder, error);
}

bool RemoveDirectory(const String& path) {
    return rmdir(ToSystemFolder(path).c_str()) == 0;
}

bool FileIteration(const String& directory, bool recursive, const FileVisitor& visit) {
    if (directory.empty()) {
        Debug::Trace(TraceLevel::Error, "FileIteration >> invalid (directory)\n");
        return false;
    }
    // Visitors get the text up to the last "/": "a/b/" stays whole, but "a/b" would give "a/".
    const String folder = GetFilePath(directory);
    std::error_code error;
    fs::directory_iterator entry(ToSystemPath(directory), error);
    for (; !error && entry != fs::directory_iterator(); entry.increment(error)) {
        const String name(entry->path().filename().string());
        std::error_code cannotTell;
        const bool isDirectory = entry->is_directory(cannotTell);
        visit(folder, name, isDirectory);
        // A link could lead back to a folder above, and the walk would go round in circles.
        if (recursive && isDirectory && !entry->is_symlink(cannotTell)) {
            // Joining with an empty text puts back the final "/" that GetFilePath needs: "a/" and
            // "b" give "a/b", then "a/b/". The inner result is ignored, so a folder that cannot be
            // opened does not stop the walk.
            FileIteration(ConcatenatePaths(ConcatenatePaths(directory, name), u""), recursive, visit);
        }
    }
    if (error) {
        Debug::Trace(TraceLevel::Debug, "FileIteration >> LastError = %d\n\n", error.value());
    }
    return true;
}

}
