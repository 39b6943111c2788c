#include "core/memory/Binary.h"

#include <gmock/gmock.h>

namespace morvik {
namespace {

using testing::ElementsAre;

constexpr uint8_t bytes[] = {1, 2, 3};

std::vector<uint8_t> Contents(const Binary& blob) {
    return {blob.begin(), blob.end()};
}

TEST(Binary, borrowsUntilItWrites) {
    Binary blob(bytes, sizeof bytes);
    EXPECT_EQ(blob.Pointer(), bytes);
    blob.WritablePointer()[0] = 9;
    EXPECT_THAT(Contents(blob), ElementsAre(9, 2, 3));
}

TEST(Binary, noChangeReachesACopy) {
    struct Case {
        const char* what;
        void (*change)(Binary&);
        std::vector<uint8_t> expected;
    };
    for (const auto& [what, change, expected] :
         std::initializer_list<Case>{{"zero", [](Binary& b) { b.Zero(); }, {0, 0, 0}},
                                     {"shrink", [](Binary& b) { b.Allocate(2); }, {1, 2}},
                                     {"shrink to nothing", [](Binary& b) { b.Allocate(0); }, {}},
                                     {"clear", [](Binary& b) { b.Clear(); }, {}},
                                     {"copy from itself", [](Binary& b) { b.Copy(b.Pointer() + 1, 2); }, {2, 3}}}) {
        SCOPED_TRACE(what);
        Binary blob;
        ASSERT_TRUE(blob.Copy(bytes, sizeof bytes));
        const Binary copy = blob;
        EXPECT_EQ(copy.Pointer(), blob.Pointer());
        change(blob);
        EXPECT_EQ(Contents(blob), expected);
        EXPECT_EQ(copy, Binary(bytes, sizeof bytes));
    }
}

TEST(Binary, staysAsItWasWhenAChangeFails) {
    Binary blob(bytes, sizeof bytes);
    EXPECT_FALSE(blob.Allocate(SIZE_MAX));
    EXPECT_FALSE(blob.Copy(nullptr, 1));
    EXPECT_FALSE(blob.Copy(bytes, 0));
    EXPECT_THAT(Contents(blob), ElementsAre(1, 2, 3));
}

TEST(Buffer, keepsALargerBlockOnlyWhenAsked) {
    Buffer_NoRef<uint8_t> buffer;
    buffer.Copy(bytes, sizeof bytes);
    buffer.Copy(bytes + 2, 1, ShrinkPolicy::KeepLarger);
    EXPECT_THAT(std::span(buffer.Pointer(), buffer.Length()), ElementsAre(3, 2, 3));
    buffer.Allocate(2);
    EXPECT_THAT(std::span(buffer.Pointer(), buffer.Length()), ElementsAre(3, 2));
}

}
}
