/*
 * Tests the NDK's asset calls against a package folder that is written afresh for each test. The
 * fixture puts one asset inside the package and one file beside it, then opens the manager. The
 * tests open assets by name and compare their bytes, or the refusal to open, with what was
 * written.
 */
#include "platform/Package.h"
#include "testing/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <memory>
#include <string>

namespace morvik::platform {
namespace {

class Assets : public testing::Test {
protected:
    Assets() {
        folder.Write("package/xml/a.txt", "abcde");
        folder.Write("secret.txt", "outside");
        manager = OpenPackage(folder / "package");
    }

    // The deleter closes the asset at the end of the test and is not run for null, so a failed
    // opening needs no care.
    auto Open(const std::string& name) const {
        AAsset* asset = AAssetManager_open(manager, name.c_str(), AASSET_MODE_UNKNOWN);
        return std::unique_ptr<AAsset, decltype(&AAsset_close)>(asset, AAsset_close);
    }

    // Reads on from the asset's current position. The string shrinks to the number of bytes that
    // came, so it is shorter than `count` at the end.
    static std::string Read(AAsset* asset, size_t count) {
        std::string bytes(count, '\0');
        bytes.resize(AAsset_read(asset, bytes.data(), count));
        return bytes;
    }

    // The view points into the asset's buffer and must not be used after the asset is closed.
    static std::string_view Content(AAsset* asset) {
        return {static_cast<const char*>(AAsset_getBuffer(asset)), static_cast<size_t>(AAsset_getLength(asset))};
    }

    test::TemporaryFolder folder;
    AAssetManager* manager;
};

TEST_F(Assets, eachHasItsOwnReadPosition) {
    const auto first = Open("xml/a.txt");
    const auto second = Open("xml/a.txt");
    EXPECT_EQ(Read(first.get(), 3), "abc");
    EXPECT_EQ(Read(second.get(), 9), "abcde");
    // The first asset still stands at 3, although the second has read all five bytes in between.
    EXPECT_EQ(Read(first.get(), 3), "de");
    EXPECT_EQ(Read(first.get(), 3), "");
}

TEST_F(Assets, buffersAreAlignedUnlessAskedOtherwiseAndOutliveTheirFile) {
    const auto aligned = Open("xml/a.txt");
    // Called between the two openings: the first asset has to keep its alignment, and only the
    // second loses it.
    MisalignAssets(manager);
    const auto misaligned = Open("xml/a.txt");
    // The files go before any buffer is asked for, so the bytes must come from the open assets and
    // not from the path.
    std::filesystem::remove_all(folder / "package");

    EXPECT_EQ(reinterpret_cast<uintptr_t>(AAsset_getBuffer(aligned.get())) % 4, 0u);
    EXPECT_NE(reinterpret_cast<uintptr_t>(AAsset_getBuffer(misaligned.get())) % 4, 0u);
    EXPECT_EQ(Content(aligned.get()), "abcde");
    EXPECT_EQ(Content(misaligned.get()), "abcde");
}

TEST_F(Assets, onlyFilesInsideThePackageOpen) {
    folder.Write("package/empty", "");
    // On the disk U+1F600 takes four bytes. The modified UTF-8 below spells it as the surrogates
    // D83D and DE00, of three bytes each, and has to find the same file.
    folder.Write("package/é\U0001F600", "beyond ASCII");
    // Nobody writes to this pipe, so an opening that waited for a writer would hang the test.
    ASSERT_EQ(mkfifo((folder / "package/pipe").c_str(), S_IRWXU), 0);

    struct Case {
        const char* what;
        std::string name;
        bool opens;
    };
    for (const auto& [what, name, opens] :
         std::initializer_list<Case>{{"an empty file", "empty", true},
                                     {"a detour inside", "xml/../xml/./a.txt", true},
                                     {"modified UTF-8", "\xC3\xA9\xED\xA0\xBD\xED\xB8\x80", true},
                                     {"missing", "xml/b.txt", false},
                                     {"no name", "", false},
                                     {"a folder", "xml", false},
                                     {"a pipe", "pipe", false},
                                     {"absolute, outside", folder / "secret.txt", false},
                                     {"absolute, as if the package were the root", "/xml/a.txt", false},
                                     {"leaves the package", "xml/../../secret.txt", false}}) {
        EXPECT_EQ(Open(name) != nullptr, opens) << what;
    }
}

}
}
