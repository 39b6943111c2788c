/*
 * Checks the stored form of a record that names a control type and its attributes, and the
 * recorder that notes such records as they are loaded. One byte table serves both saving and
 * loading, and damaged copies of it must be refused.
 */
#include "view/ControlInformation.h"

#include "core/io/MemoryStream.h"
#include "host/TypeIds.h"
#include "testing/CapturedTraces.h"
#include "view/ControlRecorder.h"

#include <gtest/gtest.h>

namespace morvik::fx {
namespace {

// clang-format off
const std::vector<uint8_t> kStored{
    0x05, 0xCA, 0xB3, 0x70, 0x24, 0xAE, 0xCA, 0x91, 0x12, 0x46, 0x6A, 0x13, 0x49, 0x92, 0x1E, 0xD6,
    0, 0, 0, 2,
    0, 1, 0, 'k',   0, 2, 0x20, 0xAC, 0, '5',
    0, 1, 0, 'k',   0, 0};
// clang-format on

TEST(ControlInformation, isStoredBigEndianWithItsDuplicateKeys) {
    ControlInformation record(typeids::kFxScene, {{u"k", u"€5"}, {u"k", u""}});
    MemoryStream out;
    ASSERT_TRUE(record.Save(out, nullptr));
    EXPECT_EQ(std::vector(out.GetBuffer(), out.GetBuffer() + out.GetLength()), kStored);

    ControlInformation loaded;
    MemoryStream in(kStored.data(), kStored.size());
    ASSERT_TRUE(loaded.Load(in, nullptr));
    EXPECT_EQ(loaded.GetTypeId(), typeids::kFxScene);
    // Both entries with the key "k" survive, and the lookup returns the first of them, not the
    // later empty one.
    EXPECT_EQ(loaded.GetAttributes().size(), 2u);
    EXPECT_EQ(loaded.GetAttributes()[u"k"], u"€5");
}

TEST(ControlInformation, aRecordThatIsCutShortOrClaimsTooMuchAsksForNoControl) {
    const test::CapturedTraces quiet;
    ControlRecorder recorder;
    const auto loads = [](std::span<const uint8_t> bytes) {
        MemoryStream in(bytes.data(), bytes.size());
        return ControlInformation().Load(in, nullptr);
    };

    for (size_t length = 0; length < kStored.size(); ++length) {
        EXPECT_FALSE(loads({kStored.data(), length})) << length;
    }
    std::vector<uint8_t> boastful = kStored;
    // The byte after the type id is the highest of a big-endian count, so the record now claims
    // far more attributes than it has bytes for.
    boastful[sizeof(Guid)] = 0xFF;
    EXPECT_FALSE(loads(boastful));
    EXPECT_TRUE(recorder.TakeEntries().empty());
}

TEST(ControlInformation, refusesToSaveATextThatItsCountCannotHold) {
    const test::CapturedTraces quiet;
    // 65535 is the largest count that 16 bits can hold; 65536 would wrap to 0, so saving has to
    // fail instead.
    for (const auto& [units, saves] : {std::pair(65535, true), std::pair(65536, false)}) {
        MemoryStream out;
        EXPECT_EQ(ControlInformation({}, {{u"k", std::u16string(units, u'x')}}).Save(out, nullptr), saves);
    }
}

TEST(ControlRecorder, ignoresWhatOtherThreadsLoad) {
    ControlRecorder recorder;
    ControlInformation mine(typeids::kFxScene, {});
    // Joined before the second reload, so both loads are over when the entries are taken. The
    // other thread's record has no type id, which tells the two apart.
    std::thread([] { ControlInformation().Reload(nullptr); }).join();
    mine.Reload(nullptr);

    const List<ControlEntry> entries = recorder.TakeEntries();
    ASSERT_EQ(entries.size(), 1u);
    EXPECT_EQ(entries[0].typeId, typeids::kFxScene);
}

}
}
