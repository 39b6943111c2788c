/*
 * Checks the memory, file and mapped streams and the byte reader, mainly at their limits: the end
 * of the data, counts that would wrap, files that cannot be opened and positions after a refused
 * call. The file tests work on real files in a temporary folder, and several read the file back
 * separately to see what the stream really wrote.
 */
#include "core/io/ByteReader.h"
#include "core/io/FileMapStream.h"
#include "core/io/FileStream.h"
#include "core/io/MemoryStream.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

namespace morvik::test {
namespace {

constexpr char kDigits[] = "0123456789";

// Cuts the text to the count that Read reports, so a short read gives a shorter text and a failed
// one an empty text.
std::string ReadText(Stream& stream, uint32_t count) {
    std::string text(count, '?');
    text.resize(stream.Read(text.data(), count));
    return text;
}

TEST(MemoryStream, seeksOnlyWithinItsBytes) {
    struct Case {
        const char* what;
        int64_t offset;
        SeekOrigin origin;
        bool accepted;
        const char* rest;
    };
    // Each case starts at position 8 of 10. Going back 2 leaves "6789"; a refused seek must not
    // move the position, so "89" remains.
    for (const auto& [what, offset, origin, accepted, rest] :
         std::initializer_list<Case>{{"to the end", 10, SeekOrigin::Begin, true, ""},
                                     {"past it", 11, SeekOrigin::Begin, false, "89"},
                                     {"back", -2, SeekOrigin::Current, true, "6789"},
                                     {"before the start", -9, SeekOrigin::Current, false, "89"},
                                     {"from the end", -3, SeekOrigin::End, true, "789"},
                                     {"on from the end", 1, SeekOrigin::End, false, "89"},
                                     {"far enough to wrap", INT64_MAX, SeekOrigin::Current, false, "89"}}) {
        SCOPED_TRACE(what);
        MemoryStream stream(kDigits, 10);
        stream.Seek(8, SeekOrigin::Begin);
        EXPECT_EQ(stream.Seek(offset, origin), accepted);
        EXPECT_EQ(ReadText(stream, 5), rest);
        // At most 4 bytes were left and 5 were asked for, so each case ends at the length.
        EXPECT_EQ(stream.GetPosition(), 10u);
    }
}

TEST(MemoryStream, keepsWhatWasWrittenAsItGrows) {
    constexpr uint32_t kCount = 5000;
    MemoryStream stream;
    for (uint32_t i = 0; i < kCount; ++i) {
        ASSERT_TRUE(WriteToStream(stream, i));
    }
    // Added to the length of 20000 in 32 bits, this count would wrap to 19998 and seem to fit. It
    // must be refused before the short source is read.
    EXPECT_EQ(stream.Write(kDigits, UINT32_MAX - 1), 0u);
    EXPECT_EQ(stream.GetLength(), kCount * 4);
    for (const uint32_t i : {kCount - 1, 0u, 1024u}) {
        uint32_t value = 0;
        EXPECT_EQ(stream.Read(&value, i * 4, 4), 4u);
        EXPECT_EQ(value, i);
    }

    // The last read above ended at byte 4100, so nothing is left to read within a length of 2.
    // After Close the position starts over, and the new bytes are zeros, not the old content.
    ASSERT_TRUE(stream.Allocate(2));
    EXPECT_EQ(ReadText(stream, 1), "");
    stream.Close();
    ASSERT_TRUE(stream.Allocate(2));
    EXPECT_EQ(ReadText(stream, 5), std::string(2, '\0'));
}

TEST(MemoryStream, neverChangesBorrowedBytes) {
    // Borrows 3 bytes from offset 2 on, hence "234". A stream over foreign bytes must neither
    // write nor grow.
    MemoryStream stream(kDigits, 2, 3);
    EXPECT_EQ(stream.Write("x", 1), 0u);
    EXPECT_FALSE(stream.Allocate(100));
    EXPECT_EQ(ReadText(stream, 10), "234");
}

TEST(FileStream, opensAsItsModeSays) {
    struct Case {
        FileMode mode;
        const char* afterWriting;  // "X" to a file of "abc"; null when that cannot be opened
        bool creates, reads;
    };
    // `creates` tells whether a missing file can be opened. The last row is a mode outside the
    // known ones and must behave like Read.
    for (const auto& [mode, afterWriting, creates, reads] :
         std::initializer_list<Case>{{FileMode::Append, "abcX", false, false},
                                     {FileMode::AppendOrCreate, "abcX", true, false},
                                     {FileMode::CreateNew, nullptr, true, false},
                                     {FileMode::Create, "Xbc", true, false},
                                     {FileMode::Read, "abc", false, true},
                                     {FileMode::WriteAtEnd, "abcX", true, false},
                                     {FileMode::ReadWrite, "Xbc", false, true},
                                     {FileMode::ReadWriteAtEnd, "abcX", true, true},
                                     {FileMode::Truncate, "X", false, false},
                                     {FileMode{9}, "abc", false, true}}) {
        SCOPED_TRACE(static_cast<int>(mode));
        TemporaryFolder folder;
        FileStream stream;
        EXPECT_EQ(stream.Open((folder / "new").string(), mode), creates);
        // Uses the same stream again, so opening must also work on one that is already open.
        ASSERT_EQ(stream.Open(folder.Write("öld", "abc").string(), mode), afterWriting != nullptr);
        EXPECT_EQ(stream.CanRead(), reads);
        // Modes that start at the end report 0 too, although writing continues after "abc".
        EXPECT_EQ(stream.GetPosition(), 0u);
        EXPECT_EQ(stream.Write("X", 1), stream.CanWrite() ? 1u : 0u);
        EXPECT_EQ(folder.Read("öld"), afterWriting ? afterWriting : "abc");
    }
}

TEST(FileStream, openedAtItsEndLosesNothingAndReadsFromItsStart) {
    TemporaryFolder folder;
    const String path = folder.Write("f", "abc").string();
    FileStream stream;
    ASSERT_TRUE(stream.Open(path, FileMode::ReadWriteAtEnd));
    EXPECT_EQ(stream.GetLength(), 3u);
    stream.Write("d", 1);
    // Cuts at the true place in the file, which is after the "d", and not at the reported
    // position. Otherwise the old content would be lost.
    EXPECT_TRUE(stream.Truncate());
    EXPECT_EQ(folder.Read("f"), "abcd");

    ASSERT_TRUE(stream.Open(path, FileMode::ReadWriteAtEnd));
    char letter = 0;
    // The read has to seek to 0 even though the position already reports 0, since the file really
    // stands at its end. One byte later the cut leaves just "a".
    EXPECT_EQ(stream.Read(&letter, 0, 1), 1u);
    EXPECT_EQ(letter, 'a');
    EXPECT_TRUE(stream.Truncate());
    EXPECT_EQ(folder.Read("f"), "a");
}

TEST(FileStream, writesNothingToAFullDisk) {
    FileStream stream;
    // This device can be opened, but every write to it fails for lack of space.
    ASSERT_TRUE(stream.Open(u"/dev/full", FileMode::Append));
    EXPECT_EQ(stream.Write("x", 1), 0u);
}

TEST(FileStreams, refuseWhatTheyCannotRead) {
    TemporaryFolder folder;
    const auto huge = folder.Write("huge", "");
    // One byte more than a stream may hold, 2147483648 against kMaxLength.
    std::filesystem::resize_file(huge, uint64_t{1} << 31);
    // A system call would stop at the zero and open the existing "f", so the path must be refused
    // as a whole.
    const std::string withZero = folder.Write("f", "x").string() + '\0' + ".tln";
    CapturedTraces traces;
    for (const std::string& path :
         {std::string(), (folder / "missing").string(), folder.Path().string(), huge.string(), withZero}) {
        SCOPED_TRACE(path);
        EXPECT_FALSE(CreateFileStream()->Open(path, FileMode::Read));
        EXPECT_FALSE(CreateFileMapStream()->Open(path));
    }
}

TEST(FileMapStream, readsInPlaceButNotAnEmptyFile) {
    TemporaryFolder folder;
    FileMapStream stream;
    ASSERT_TRUE(stream.Open(folder.Write("f", kDigits).string()));
    EXPECT_EQ(stream.GetBytes().back(), std::byte{'9'});
    EXPECT_TRUE(stream.Seek(-2, SeekOrigin::End));
    EXPECT_EQ(ReadText(stream, 5), "89");

    CapturedTraces traces;
    EXPECT_FALSE(stream.Open(folder.Write("empty", "").string()));
    // Mapping 0 bytes fails with EINVAL, which is 22 on Linux. The bytes of the file opened before
    // must be gone all the same.
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "empty - mmap err(22)"));
    EXPECT_EQ(stream.GetBuffer(), nullptr);
}

// Opening a pipe normally blocks until the other end is opened, so a mistake here shows as a
// hanging test.
TEST(FileStreams, refuseAPipeWithoutWaitingForItsOtherEnd) {
    TemporaryFolder folder;
    const std::string pipe = folder / "pipe";
    ASSERT_EQ(mkfifo(pipe.c_str(), ACCESSPERMS), 0);
    EXPECT_FALSE(FileMapStream().Open(pipe));
    EXPECT_FALSE(FileStream().Open(pipe, FileMode::Read));
    EXPECT_FALSE(FileStream().Open(pipe, FileMode::Append));
}

// The two-byte value starts at offset 1, and aligning to 4 then skips the 0xFF. After the 7 only 2
// bytes are left, so the four-byte read fails and gives 0. The next read would fit but gives 0 as
// well, because a failure lasts.
TEST(ByteReader, readsAtAnyAlignmentAndFailsForGood) {
    const uint8_t bytes[] = {2, 0x34, 0x12, 0xFF, 7, 8, 9};
    ByteReader in(bytes, sizeof bytes);
    EXPECT_TRUE(in.Read<bool>());
    EXPECT_EQ(in.Read<uint16_t>(), 0x1234);
    EXPECT_TRUE(in.Align(4));
    EXPECT_EQ(in.Read<uint8_t>(), 7);
    EXPECT_EQ(in.Read<uint32_t>(), 0u);
    EXPECT_EQ(in.Read<uint8_t>(), 0);
    EXPECT_FALSE(in.Ok());
}

TEST(ByteReader, isNotFooledByCountsThatWrap) {
    uint32_t value = 5;
    // Times 4 bytes, this count wraps to 4 in 64 bits and would seem to fit into the 10. The value
    // must stay untouched.
    EXPECT_FALSE(ByteReader(kDigits, 10).ReadArray(&value, (uint64_t{1} << 62) + 1));
    EXPECT_FALSE(ByteReader(kDigits, 10).Skip(UINT64_MAX));
    EXPECT_EQ(value, 5u);
}

}
}
