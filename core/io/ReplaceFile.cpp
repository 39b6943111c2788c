/*
 * Gives a file new content by writing a temporary file in the same folder and renaming it over the
 * target, so that others see either the old content or the new. The folder must be the same
 * because rename does not cross file systems. Devices and pipes are written in place instead,
 * where a failure cannot be undone.
 */
#include "core/io/ReplaceFile.h"

#include "core/io/SystemPath.h"
#include "core/threads/Platform.h"
#include "core/threads/ThreadId.h"
#include "platform/FollowLinks.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

namespace morvik {
namespace {

std::string UnusedNameBeside(const std::filesystem::path& file) {
    const std::string unique = std::to_string(GetTid()) + "-" + std::to_string(Platform::GetLocalTime());
    return file.parent_path() / (".replacing-" + unique);
}

}

bool ReplaceFile(const String& path, std::span<const std::byte> content) {
    return ReplaceFile(path, [content](FileDescriptor& file) { return file.Write(content.data(), content.size()); });
}

bool ReplaceFile(const String& path, const function<bool(FileDescriptor&)>& writeContent) {
    // rename would replace a link and not its target, so links are followed first.
    const std::filesystem::path target = platform::FollowLinks(ToSystemPathForCreating(path));
    if (target.empty()) {
        return false;
    }

    struct stat old{};
    const bool exists = stat(target.c_str(), &old) == 0;
    if (exists && !S_ISREG(old.st_mode)) {  // a device or a pipe has no content to keep, and must stay what it is
        FileDescriptor device(target, O_WRONLY | O_NONBLOCK);  // fails where a pipe would wait for its reader
        // Clearing the flags takes O_NONBLOCK off again, so that writes wait while the device is
        // full.
        return device.IsOpen() && fcntl(device.Get(), F_SETFL, 0) == 0 && writeContent(device) && device.Close();
    }

    const std::string beside = UnusedNameBeside(target);
    // O_EXCL makes an existing file of that name a failure and not something to overwrite.
    FileDescriptor file(beside, O_WRONLY | O_CREAT | O_EXCL, DEFFILEMODE);
    if (!file.IsOpen()) {
        return false;
    }
    if (exists) {
        fchmod(file.Get(), old.st_mode & ACCESSPERMS);  // refused by file systems that have no permissions
    }
    // The content must reach the disk before the rename, or a crash could leave the target empty
    // or cut short. Close may still report lost bytes, so it comes before the rename too.
    if (writeContent(file) && fsync(file.Get()) == 0 && file.Close() && rename(beside.c_str(), target.c_str()) == 0) {
        return true;
    }
    unlink(beside.c_str());
    return false;
}

}
