/*
 * Checks the functions that split, join, relate and classify paths, mostly by tables of input and
 * expected text. Nearly all cases are pure text work on names that need not exist; only the
 * conversion to an absolute path looks at the current folder and at what is really there.
 */
#include "core/io/Path.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace morvik {
namespace {

struct PairCase {
    const char *first, *second, *expected;
};

TEST(Path, splitsAtItsLastSeparatorAndPoint) {
    struct Case {
        String path, folder, name, extension, stem;
    };
    const String null;
    // The point is sought in the whole path, not just in the name: "dir.old/file" has the
    // extension ".old/file", yet its stem is "file". A path without a separator has a null folder,
    // whereas "/a/" has an empty name.
    for (const auto& [path, folder, name, extension, stem] :
         std::initializer_list<Case>{{u"a/b/c.d.txt", u"a/b/", u"c.d.txt", u".txt", u"c.d"},
                                     {u"name", null, u"name", null, u"name"},
                                     {u"dir.old/file", u"dir.old/", u"file", u".old/file", u"file"},
                                     {u"/a/", u"/a/", u"", null, u""},
                                     {null, null, null, null, null}}) {
        SCOPED_TRACE(path);
        EXPECT_EQ(GetFilePath(path), folder);
        EXPECT_EQ(GetFileName(path), name);
        EXPECT_EQ(GetFileExtension(path), extension);
        EXPECT_EQ(GetFileNameLessExtension(path), stem);
    }
}

TEST(Path, joinsAndClimbs) {
    // A leading ".." takes one folder off an absolute path: "/a/b/" with "../c" gives "/a/c".
    // Where none is left, or the first path is relative, it stays in the text, as in "/../c" and
    // "a/../c". Separators that end the first path shrink to one, but one that starts the second
    // is kept, hence "/a//b". "..x" is an ordinary name.
    for (const auto& [first, second, expected] : std::initializer_list<PairCase>{{"", "../b", "../b"},
                                                                                 {"a//", "b", "a/b"},
                                                                                 {"/", "b", "/b"},
                                                                                 {"/a", "/b", "/a//b"},
                                                                                 {"/a", "", "/a/"},
                                                                                 {"/a/b/", "../c", "/a/c"},
                                                                                 {"/a/b", "..", "/a/"},
                                                                                 {"/a", "../../c", "/../c"},
                                                                                 {"a", "../c", "a/../c"},
                                                                                 {"/a/b", "..x/y", "/a/b/..x/y"}}) {
        EXPECT_EQ(ConcatenatePaths(first, second).ToStdString(), expected) << first << " and " << second;
    }
}

TEST(Path, findsTheWayFromAFolder) {
    // The first path counts as a folder with or without a separator at its end. From "/a/b/c" to
    // "/a/x/y" only "a" is shared, so two steps up give "../../x/y". Whole names are compared, so
    // "/a/b" and "/a/bc" share just "/a". Equal paths go up and back in, "../b". Unless both are
    // absolute, the target is returned as it is.
    for (const auto& [from, to, expected] : std::initializer_list<PairCase>{{"/a/b/c", "/a/x/y", "../../x/y"},
                                                                            {"/a/b//c/", "/a/x", "../../x"},
                                                                            {"/a/b", "/a/b/c/d", "./c/d"},
                                                                            {"/a/b/", "/a/b/c", "./c"},
                                                                            {"/a/b", "/a/b", "../b"},
                                                                            {"/a/b", "/a/bc", "../bc"},
                                                                            {"/a/b/c", "/a/bc", "../../bc"},
                                                                            {"/a", "b", "b"},
                                                                            {"", "/b", "/b"}}) {
        EXPECT_EQ(AbsoluteToRelative(from, to).ToStdString(), expected) << from << " to " << to;
    }
}

TEST(Path, becomesAbsoluteWhereItCan) {
    EXPECT_EQ(RelativeToAbsolute(u".").ToStdString(), std::filesystem::current_path().string());
    // What does not exist cannot be resolved and comes back unchanged.
    EXPECT_EQ(RelativeToAbsolute(u"no/such/file"), u"no/such/file");
    EXPECT_EQ(RelativeToAbsolute(u"/base", u"/a"), u"/a");
    EXPECT_EQ(RelativeToAbsolute(u"/base", ConvertNativeFilePath(u"a\\b")), u"/base/a/b");
    // Two spellings of a missing file must still give one canonical path, backslashes included.
    EXPECT_EQ(CanonicalPath(u"no/such/file"), CanonicalPath(u"./no\\such\\file"));
}

TEST(Path, tellsContentFilesByTheirExtension) {
    EXPECT_TRUE(IsTilanoFile(u"scene.TLN", TilanoFileTypes::Tln));
    EXPECT_FALSE(IsTilanoFile(u"scene.TLN", TilanoFileTypes::Tilano));
    // The extension must match as a whole, not by its beginning. Below, "tln" has no point and
    // therefore no extension.
    EXPECT_FALSE(IsTilanoFile(u"scene.tilanom", TilanoFileTypes::Tilano));
    EXPECT_FALSE(IsTilanoFile(u"tln"));
}

}
}
