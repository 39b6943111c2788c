/*
 * Pins down the binary content format from both sides. Expected files are spelled out word by word
 * or made with a Serializer, then read back through a Deserializer, whose position starts inside
 * the root element. The cases cover record layout, damaged sizes and headers, nesting, revision
 * counting and what saving does to a file that exists or is being read.
 */
#include "core/math/Vector3.h"
#include "testing/LogCapture.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/Content.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using test::ContentBytes;
using test::MakeContent;
using test::ReadContent;

constexpr uint32_t kMagic = ContentHeader::kMagic;
constexpr uint32_t kElement = tilanoNode::Element;
constexpr uint32_t kAttribute = tilanoNode::Attribute;

// Copies the words in the machine's own byte order; on a little-endian device 20 becomes the bytes
// 14 00 00 00.
std::string Words(std::initializer_list<uint32_t> words) {
    return {reinterpret_cast<const char*>(words.begin()), words.size() * sizeof(uint32_t)};
}

Serializer TreeWithNumber(int number) {
    Serializer out;
    out.WriteElement("Root", [&] { return out.Write("Number", number); });
    return out;
}

// Gives -1 when there is no number at the reader's present position, since a failed Read leaves
// its target alone.
int NumberIn(const Deserializer& in) {
    int number = -1;
    in.Read("Number", number);
    return number;
}

TEST(Serializer, laysRecordsOutAsFilesHaveThem) {
    const std::string bytes = ContentBytes([](Serializer& out) {
        out.WriteElement(7, 0xC1A55, [&] { return out.WriteAttribute(8, "abcde", 5) && out.Write(9, String()); });
    });
    // A record is type, size and tag, 12 bytes, and then its payload. The inner element holds 12 +
    // 4 for the type, 12 + 8 for the text and 12 + 0 for the empty string, which makes 48; with
    // its own header it fills the root's 60. The text records its true size of 5, but its padding
    // to 8 counts in the parents' sizes.
    EXPECT_EQ(bytes, "!nlt" + Words({20, 1, kElement, 60, NameHash("Root"), kElement, 48, 7}) +
                         Words({kAttribute, 4, NameHash("Type"), 0xC1A55, kAttribute, 5, 8}) +
                         std::string("abcde\0\0\0", 8) + Words({kAttribute, 0, 9}));
}

TEST(Deserializer, readsBackEveryKindOfValue) {
    const List<String> texts{u"one", u"", String()};
    const List<List<Vector3>> paths{{{1, 2, 3}, {4, 5, 6}}, {}};
    const List<bool> flags{true, false, true};
    const Binary blob("xyz", 3);
    const auto in = MakeContent([&](Serializer& out) {
        out.Write("Texts", texts);
        out.Write("Paths", paths);
        out.Write("Flags", flags);
        out.Write("Blob", blob);
    });
    const auto expectRead = [&]<typename T>(Tag tag, const T& expected) {
        T value;
        EXPECT_TRUE(in->Read(tag, value));
        EXPECT_TRUE(value == expected);
    };
    expectRead("Texts", texts);
    expectRead("Paths", paths);
    expectRead("Flags", flags);
    expectRead("Blob", blob);
}

TEST(Deserializer, takesNoMoreThanAPayloadHolds) {
    const auto in = MakeContent([](Serializer& out) {
        // Three bytes are too few for an int, so the target must stay untouched. Five bytes of
        // UTF-16 hold two whole characters and half of a third, which gives "ab". A stored 7 must
        // become a true bool of 1, as any other bit pattern in a bool is undefined.
        out.WriteAttribute("Short", "abc", 3);
        out.WriteAttribute("Unterminated", u"abcd", 5);
        out.WriteAttribute("Bool", "\x07", 1);
    });
    int number = 42;
    EXPECT_FALSE(in->Read("Short", number));
    EXPECT_EQ(number, 42);
    String text;
    EXPECT_TRUE(in->Read("Unterminated", text));
    EXPECT_EQ(text, u"ab");
    bool flag = false;
    EXPECT_TRUE(in->Read("Bool", flag));
    EXPECT_EQ(std::bit_cast<uint8_t>(flag), 1);
}

TEST(Deserializer, walksElementsOfOneTagInOrderPastAttributesOfThatTag) {
    const auto in = MakeContent([](Serializer& out) {
        // An attribute with the same tag as the elements: neither the counts nor the walk may take
        // it for a node.
        out.Write("Node", 0);
        out.WriteElement("Node", [&] { return out.Write("Number", 1); });
        out.WriteElement("Other", [&] { return out.Write("Number", 2); });
        out.WriteElement("Node", [&] { return out.Write("Number", 3); });
    });
    EXPECT_EQ(in->GetNodeCount(), 3u);
    EXPECT_EQ(in->GetNodeCount("Node"), 2u);
    std::vector<int> numbers;
    // AdvanceToNode enters the element that it finds, so each round has to pop it before the
    // cursor can move on.
    for (Deserializer::Position cursor = nullptr; in->AdvanceToNode("Node", cursor); in->PopNode()) {
        numbers.push_back(NumberIn(*in));
    }
    EXPECT_EQ(numbers, (std::vector{1, 3}));
}

TEST(Deserializer, aScopeLeavesWhateverWasEnteredInsideIt) {
    const auto in = MakeContent([](Serializer& out) {
        out.Write("Number", 1);
        out.WriteElement("Outer", [&] { return out.WriteElement("Inner", [] { return true; }); });
    });
    if (const auto outer = in->Enter("Outer")) {
        // Never popped by hand. Leaving the scope of outer must undo this push as well as its own.
        EXPECT_TRUE(in->PushNode("Inner"));
    }
    // The reader is back at the root by now, and one pop too many must leave it there.
    in->PopNode();
    EXPECT_EQ(NumberIn(*in), 1);
}

TEST(Deserializer, refusesBadHeaders) {
    struct Case {
        const char* what;
        std::string bytes;
        const char* trace;
    };
    // An empty trace demands that the refusal logs no error. Stamp 19 is still accepted, so the
    // last case gets as far as its root, which claims 4 bytes where none follow.
    for (const auto& [what, bytes, trace] : std::initializer_list<Case>{
             {"no room for a stamp", "!nlt123", ""},
             {"no room for a revision", Words({kMagic, 20}), ""},
             {"no magic", Words({1, 20, 1}), "old tln file"},
             {"an old stamp", Words({kMagic, 18, 1, kElement, 0, 5}), "old tln file"},
             {"a future stamp", Words({kMagic, 21, 1}), "stamp 21. (Supported range 0 to 20.)"},
             {"half a root", Words({kMagic, 20, 1, kElement, 0}), "(Type:0, Size:0, Tag:0"},
             {"a root past the end", Words({kMagic, 19, 1, kElement, 4, 5}), "(Type:1, Size:4, Tag:5"}}) {
        SCOPED_TRACE(what);
        const test::LogCapture log;
        EXPECT_FALSE(ReadContent(bytes));
        const std::string errors = log.Text(ANDROID_LOG_ERROR);
        EXPECT_TRUE(*trace ? errors.find(trace) != errors.npos : errors.empty()) << errors;
    }
}

TEST(Deserializer, aChildThatReachesPastItsParentEndsTheWalk) {
    // The parent's 24 bytes are just the two child headers of 12, so any size claimed by the
    // second child is too much. 0xFFFFFFF4 is the treacherous one: with the header's 12 added it
    // wraps to 0 in 32 bits.
    for (const uint32_t claimedSize : {4u, 0x7FFFFFFFu, 0xFFFFFFF4u}) {
        const auto in = ReadContent(Words({kMagic, 20, 1, kElement, 24, 5, kElement, 0, 6, kElement, claimedSize, 7}));
        EXPECT_EQ(in->GetNodeCount(), 1u) << claimedSize;
    }
}

TEST(Deserializer, entersNoDeeperThanLoadersCanRecurse) {
    constexpr size_t kDepth = 2 * Deserializer::kDeepestNesting;
    const auto in = MakeContent([](Serializer& out) {
        // The first half of the steps opens elements and the second half closes them, which nests
        // twice as deep as the reader will go.
        for (size_t step = 0; step < 2 * kDepth; ++step) {
            step < kDepth ? out.PushTag("Node") : out.PopTag();
        }
    });
    // Starts at 1 because the root that the reader already stands in counts as a level.
    size_t depth = 1;
    while (in->PushNode("Node")) {
        ++depth;
    }
    EXPECT_EQ(depth, Deserializer::kDeepestNesting);
}

TEST(Deserializer, forgetsTheOldFileAtEachLoad) {
    const auto in = MakeContent([](Serializer& out) { out.Write("Number", 1); });
    const std::vector<std::byte> second = TreeWithNumber(2).GetFileBytes();
    ASSERT_TRUE(in->Load(second.data(), second.size()));
    // Must not lead back to a position in the first file, whose bytes are no longer the loaded
    // ones.
    in->PopNode();
    EXPECT_EQ(NumberIn(*in), 2);
    EXPECT_FALSE(in->Load(String(u"/no/such/file")));
    EXPECT_EQ(NumberIn(*in), -1);
}

TEST(Serializer, countsRevisionsAndSparesAFileThatOthersRewrote) {
    struct Case {
        const char* what;
        std::string before;
        bool check;
        uint32_t expected, revisionAfter;
        bool saved;
    };
    const std::string seventh = Words({kMagic, 20, 7, kElement, 0, 0});
    // The file starts at revision 7. Expecting 7 writes 8, while expecting 6 means that somebody
    // else saved in between, so the file stays as it is. An unchecked save ignores the old file
    // and begins at 1, as does one over a file that has no revision to compare.
    for (const auto& [what, before, check, expected, revisionAfter, saved] :
         std::initializer_list<Case>{{"unchecked", seventh, false, 0, 1, true},
                                     {"as expected", seventh, true, 7, 8, true},
                                     {"rewritten meanwhile", seventh, true, 6, 7, false},
                                     {"a foreign file", "not a content file", true, 6, 1, true}}) {
        SCOPED_TRACE(what);
        const test::TemporaryFolder folder;
        EXPECT_EQ(TreeWithNumber(1).Save(folder.Write("a.tln", before).string(), check, expected), saved);
        EXPECT_EQ(ReadContent(folder.Read("a.tln"))->GetRevision(), revisionAfter);
    }
}

TEST(Serializer, savingOverAFileLeavesItsReadersTheOldBytes) {
    const test::TemporaryFolder folder;
    const String path = (folder / "a.tln").string();
    ASSERT_TRUE(TreeWithNumber(1).Save(path));
    const auto in = MakeRef<Deserializer>();
    ASSERT_TRUE(in->Load(path));
    // The reader still has the first file open. The save has to put a new file in its place, as
    // writing into the old one would change the bytes under the reader.
    ASSERT_TRUE(TreeWithNumber(2).Save(path));
    EXPECT_EQ(NumberIn(*in), 1);
    EXPECT_EQ(NumberIn(*ReadContent(folder.Read("a.tln"))), 2);
}

TEST(Serializer, neverReportsAnIncompleteFileAsSaved) {
    // This device can be opened, but every write to it fails for lack of space.
    EXPECT_FALSE(TreeWithNumber(1).Save(u"/dev/full"));

    const test::TemporaryFolder folder;
    Serializer out;
    out.PushTag("Root");
    // Refused for its size before the source is read, or the empty literal would be overrun. The
    // failure sticks to the serializer: Save refuses later, though the tags are balanced, and the
    // old file survives.
    EXPECT_FALSE(out.WriteAttribute("Huge", "", size_t{1} << 31));
    out.PopTag();
    EXPECT_FALSE(out.Save(folder.Write("a.tln", "old").string()));
    EXPECT_EQ(folder.Read("a.tln"), "old");
}

}
}
