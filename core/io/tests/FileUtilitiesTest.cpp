/*
 * Checks replacing, copying, permissions, folder making and listing on real files in the fixture's
 * temporary folder. Tests prepare files directly, call the functions under test and then compare
 * both the content and the listing, so that a temporary file left behind by a failed or finished
 * write shows up as an extra name.
 */
#include "core/io/FileUtilities.h"

#include "core/io/FileMapStream.h"
#include "core/io/ReplaceFile.h"
#include "testing/FullDisk.h"
#include "testing/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace morvik::test {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;

class Files : public testing::Test {
protected:
    String In(const char* name) const { return (folder / name).string(); }

    // Paths below the folder, sorted; those of folders end with "/".
    std::set<std::string> Listing(bool recursive = true) const {
        std::set<std::string> paths;
        const auto add = [&](const String& parent, const String& name, bool isDirectory) {
            // In("") ends with the separator, so cutting off its length leaves relative names such
            // as "a/b/".
            paths.insert((parent + name).SubAfter(In("").Length()).ToStdString() + (isDirectory ? "/" : ""));
        };
        EXPECT_TRUE(FileIteration(In(""), recursive, add));
        return paths;
    }

    TemporaryFolder folder;
};

TEST_F(Files, replacingKeepsReadersLinksAndPermissions) {
    fs::create_symlink(folder.Write("file", "old"), folder / "link");
    ASSERT_TRUE(ChangeFilePermission(In("file"), u"640"));
    FileMapStream reader;
    ASSERT_TRUE(reader.Open(In("file")));

    ASSERT_TRUE(ReplaceFile(In("link"), "n"));
    EXPECT_EQ(folder.Read("file"), "n");
    // The mapping was made before the replacement and must still show the old "o", although the
    // name now leads to "n".
    EXPECT_EQ(reader.GetBuffer()[0], 'o');
    EXPECT_EQ(fs::status(folder / "file").permissions(), fs::perms{0640});
    EXPECT_THAT(Listing(), ElementsAre("file", "link"));
}

TEST_F(Files, aFullDiskFailsAndCostsNothing) {
    folder.Write("source", "new content");
    folder.Write("file", "old");
    std::optional<FullDisk> fullDisk(std::in_place, /*size=*/2);
    const bool replaced = ReplaceFile(In("file"), "new content");
    const bool copied = CopyFile(In("source"), In("file"), false);
    // The results are kept and the disk is released first, so that the checks below do not run
    // under its limit.
    fullDisk.reset();

    EXPECT_FALSE(replaced);
    EXPECT_FALSE(copied);
    EXPECT_EQ(folder.Read("file"), "old");
    EXPECT_THAT(Listing(), ElementsAre("file", "source"));
}

TEST_F(Files, copyingRefusesWhatWouldLoseData) {
    const std::string content(200'000, 'c');
    fs::create_hard_link(folder.Write("source", content), folder / "alias");
    folder.Write("other", "old");
    // Both names lead to the same bytes, so writing the target could destroy the source while it
    // is being read.
    EXPECT_FALSE(CopyFile(In("source"), In("alias"), false));
    EXPECT_FALSE(CopyFile(In("source"), In("other"), true));
    EXPECT_FALSE(CopyFile(In("missing"), In("other"), false));
    ASSERT_EQ(mkfifo((folder / "pipe").c_str(), S_IRWXU), 0);
    EXPECT_FALSE(CopyFile(In("pipe"), In("other"), false));
    // Nobody holds the other end of the pipe, so an open that waits for one would hang here
    // instead of failing.
    EXPECT_FALSE(CopyFile(In("source"), In("pipe"), false));
    EXPECT_FALSE(CopyFile(In(""), In("other"), false));
    EXPECT_FALSE(CopyFile(In("source"), u"", false));
    EXPECT_EQ(folder.Read("other"), "old");

    EXPECT_TRUE(CopyFile(In("source"), In("other"), false));
    EXPECT_EQ(folder.Read("other"), content);
}

TEST_F(Files, aModeIsOnlyOctalDigits) {
    folder.Write("file", "");
    // In turn: no digits, a digit beyond 7, the symbolic form, text after a valid number, and
    // octal digits whose value exceeds the permission bits.
    for (const char* mode : {"", "648", "u+x", "644 x", "77777"}) {
        EXPECT_FALSE(ChangeFilePermission(In("file"), mode)) << mode;
    }
}

TEST_F(Files, foldersAreMadeByManyAtOnceButNotOverFiles) {
    std::vector<std::future<bool>> attempts(8);
    for (auto& attempt : attempts) {
        // All eight race for the same three folders. Whoever finds one already made by another
        // must still report success. The path also mixes both separators, doubles one and ends
        // with one.
        attempt = std::async(std::launch::async, CreateDirectoryRecursive, In("a\\b//c/"));
    }
    for (auto& attempt : attempts) {
        EXPECT_TRUE(attempt.get());
    }
    folder.Write("file", "");
    EXPECT_FALSE(CreateDirectoryRecursive(In("file")));
    // Fails because "x" is missing: this call makes one level only. The next one fails because "a"
    // still holds "b".
    EXPECT_FALSE(CreateDirectory(In("x/y")));
    EXPECT_FALSE(RemoveDirectory(In("a")));
    EXPECT_TRUE(RemoveDirectory(In("a\\b\\c")));
    EXPECT_TRUE(DeleteFile(In("file")));
    EXPECT_THAT(Listing(), ElementsAre("a/", "a/b/"));
}

TEST_F(Files, aListingDoesNotEnterLinks) {
    folder.Write("sub/ä", "");
    // Leads back to the top, so a listing that entered it would go round in circles. It is still
    // reported as a folder, while the broken link counts as a file.
    fs::create_directory_symlink(folder.Path(), folder / "sub/up");
    fs::create_symlink("nowhere", folder / "broken");
    EXPECT_THAT(Listing(), ElementsAre("broken", "sub/", "sub/up/", "sub/ä"));
    EXPECT_THAT(Listing(false), ElementsAre("broken", "sub/"));
    // A missing folder is a success with nothing to report, so the null callback is not needed.
    EXPECT_TRUE(FileIteration(In("missing/"), true, nullptr));
}

TEST_F(Files, theDevicesPlacesLieBelowItsRoot) {
    const auto inChild = [&] {
        setenv("MORVIK_DEVICE_ROOT", folder.Path().c_str(), true);
        const bool done = ReplaceFile(u"/data/stats.txt", "s") && CreateDirectoryRecursive(u"/data/designer/chunk");
        // Runs in the child process, so the changed environment stays there. _exit skips
        // destructors, which leaves the fixture's folder for the parent to list.
        _exit(done && FileExists(u"/data/stats.txt") ? 0 : 1);
    };
    EXPECT_EXIT(inChild(), testing::ExitedWithCode(0), "");
    EXPECT_THAT(Listing(), ElementsAre("data/", "data/designer/", "data/designer/chunk/", "data/stats.txt"));
}

}
}
