/*
 * Checks that a controller gives the right value for a frame and keeps it through saving and
 * loading. Most tests send samples through Save or Stored, which hand back a reader, then through
 * Load, and ask ValueAt for single frames. Samples are stored one per frame, or as chunks of a
 * first frame, a frame count and one value.
 */
#include "scene/properties/SampleController.h"

#include "testing/engine/Content.h"

#include <gtest/gtest.h>

#include <cmath>

namespace morvik::tilano {
namespace {

// Top bit of the stored Size. When it is set, the other bits count chunks instead of frames.
constexpr uint32_t kChunked = 0x80000000;

template <class T>
T ValueAt(SampleController<T>& samples, RealFloat frame) {
    T value{};
    samples.GetValue(0, frame, value);
    return value;
}

// A reader that stands in the saved controller's element.
template <class T>
Ref<Deserializer> Save(uint32_t startFrame, List<T> samples) {
    SampleController<T> controller(startFrame, std::move(samples));
    const auto in = test::MakeContent([&](Serializer& out) { EXPECT_TRUE(controller.Serialize(out)); });
    in->PushNode("Controller");
    return in;
}

// Null when it is refused.
template <class T>
Ref<SampleController<T>> Load(const Ref<Deserializer>& in) {
    const auto controller = MakeRef<SampleController<T>>();
    return controller->Load(*in) ? controller : nullptr;
}

// Writes the three values directly, so a test can hand Load counts and layouts that Serialize
// would not produce.
template <class Word>
Ref<Deserializer> Stored(uint32_t startFrame, uint32_t size, const List<Word>& samples) {
    return test::MakeContent([&](Serializer& out) {
        out.Write("StartFrame", startFrame);
        out.Write("Size", size);
        out.Write("Samples", samples);
    });
}

TEST(SampleController, blendsBetweenFramesAndHoldsItsEnds) {
    const auto single = Load<RealFloat>(Save<RealFloat>(10, {0, 8, 16}));
    // Three runs make 3 * 12 = 36 bytes of chunks against 80 bytes of plain floats, so this one is
    // saved in chunks and the one above is not.
    List<RealFloat> runs(20, 16);
    runs[0] = 0;
    runs[1] = 8;
    const auto chunked = Load<RealFloat>(Save(10, runs));
    // Frame 10.25 lies a quarter of the way from 0 to 8, which gives 2. Neither 1e20 nor NAN fits
    // an integer frame, so both must be dealt with before any conversion.
    for (const auto& [frame, expected] : std::initializer_list<std::pair<RealFloat, RealFloat>>{
             {-3, 0}, {9.5f, 0}, {10, 0}, {10.25f, 2}, {11, 8}, {11.5f, 12}, {12.5f, 16}, {1e20f, 16}, {NAN, 0}}) {
        SCOPED_TRACE(frame);
        EXPECT_EQ(ValueAt(*single, frame), expected);
        EXPECT_EQ(ValueAt(*chunked, frame), expected);
    }
}

TEST(SampleController, turnsAlongTheShorterArc) {
    const RealFloat half = std::sqrt(0.5f);
    // The second value is the negated quarter turn, which is the same rotation. A third of 90
    // degrees is 30, hence sin 15 and cos 15 below; blending the components and normalizing would
    // miss them by more than the tolerance.
    SampleController<Quaternion> turn(0, {{0, 0, 0, 1}, {0, 0, -half, -half}});  // 90 degrees, or -270
    const Quaternion third = ValueAt(turn, 1 / 3.0f);
    EXPECT_NEAR(third.z, 0.258819f, 1e-5);
    EXPECT_NEAR(third.w, 0.965926f, 1e-5);
}

TEST(SampleController, savesChunksOnlyWhenTheyAreSmaller) {
    const auto sizeOf = [](const Ref<Deserializer>& in) {
        return std::pair(in->ReadArray<uint32_t>("Size")[0], in->ReadBytes("Samples")->size());
    };
    // A chunk takes 8 bytes plus its value: 20 against 120 here and 9 against 10 for the bools.
    // Three equal floats need 12 bytes either way, and a tie stays plain.
    EXPECT_EQ(sizeOf(Save(0, List<Vector3>(10, {1, 2, 3}))), std::pair(kChunked | 1, size_t{20}));
    EXPECT_EQ(sizeOf(Save<RealFloat>(0, {1, 1, 1})), std::pair(3u, size_t{12}));
    EXPECT_EQ(sizeOf(Save(0, List<bool>(10, true))), std::pair(kChunked | 1, size_t{9}));
}

TEST(SampleController, readsChunksOfBoolsPackedAndPadded) {
    // Both lists hold the same chunks: two frames of false from 0, two of true from 2. A chunk
    // takes 9 bytes when packed and 12 when its bool fills a whole word.
    const List<uint8_t> packed = {0, 0, 0, 0, 2, 0, 0, 0, 0, 2, 0, 0, 0, 2, 0, 0, 0, 1};
    const List<uint32_t> padded = {0, 2, 0, 2, 2, 1};
    for (const auto& in : {Stored(0, kChunked | 2, packed), Stored(0, kChunked | 2, padded)}) {
        const auto flags = Load<bool>(in);
        ASSERT_TRUE(flags);
        // Bools do not blend: the value of frame 1 holds until frame 2 is reached.
        EXPECT_FALSE(ValueAt(*flags, 1.9f));
        EXPECT_TRUE(ValueAt(*flags, 2));
    }
}

TEST(SampleController, textsAndBinariesSurviveAFileWhetherOrNotTheyRepeat) {
    // The samples belong to frames 5 to 8, so frame 7 falls on the second "b", inside the run.
    const auto texts = Load<String>(Save<String>(5, {u"a", u"b", u"b", u"c"}));
    ASSERT_TRUE(texts);
    EXPECT_EQ(ValueAt(*texts, 5.9f), u"a");
    EXPECT_EQ(ValueAt(*texts, 7), u"b");
    EXPECT_EQ(ValueAt(*texts, 99), u"c");

    const auto binaries = Load<Binary>(Save<Binary>(0, {Binary("x", 1), Binary("yz", 2)}));
    ASSERT_TRUE(binaries);
    EXPECT_EQ(ValueAt(*binaries, 1), Binary("yz", 2));
}

TEST(SampleController, readsTextsListedFrameByFrame) {
    // The Size lacks the chunk bit, so the list has one text for each frame.
    const auto texts = Load<String>(Stored<String>(0, 2, {u"a", u"b"}));
    ASSERT_TRUE(texts);
    EXPECT_EQ(ValueAt(*texts, 0), u"a");
    EXPECT_EQ(ValueAt(*texts, 1), u"b");
}

TEST(SampleController, refusesCountsThatItsSamplesDoNotBearOut) {
    struct Case {
        const char* what;
        uint32_t startFrame, size;
        List<uint32_t> words;
    };
    // A Vector3 takes three words and a chunk of it five. In the third case 0x40000001 chunks of
    // 20 bytes come to 20 in 32 bits, just what is there. In the last, the second sample would
    // belong to the frame after 0xFFFFFFFF.
    for (const auto& [what, startFrame, size, words] : std::initializer_list<Case>{
             {"no samples", 0, 1, {}},
             {"too few samples", 0, 2, {1, 2, 3, 4, 5}},
             {"a size that wraps to that of one chunk", 0, kChunked | 0x40000001, {0, 1, 7, 7, 7}},
             {"chunks out of order", 0, kChunked | 2, {5, 1, 7, 7, 7, 0, 5, 7, 7, 7}},
             {"more frames than there are numbers", 0, kChunked | 2, {0, ~0u, 7, 7, 7, 9, 9, 7, 7, 7}},
             {"an end beyond the last number", ~0u, 2, {1, 2, 3, 4, 5, 6}},
         }) {
        SCOPED_TRACE(what);
        EXPECT_FALSE(Load<Vector3>(Stored(startFrame, size, words)));
    }
}

}
}
