/*
 * Checks playback arithmetic on three levels. StepAtEnd decides what happens to a frame that has
 * reached an end of its range, PlayPercentageState moves a percentage through a range as seconds
 * pass, and AnimationPlayState adds easing, a delay, pausing and events. That last state can be
 * shared by several nodes and advances once a frame however often it is updated. Its tests
 * therefore go through Frames, which begins each frame in Statistics, and read the order of events
 * from a string.
 */
#include "scene/AnimationPlayState.h"
#include "scene/Dirty.h"
#include "scene/PlaybackRange.h"

#include "core/memory/Ref.h"
#include "core/statistics/Statistics.h"

#include <gtest/gtest.h>

#include <cmath>

namespace morvik::tilano {
namespace {

TEST(PlaybackRange, handlesTheEndsOfATimelinesRange) {
    using Mode = PlaybackMode;
    struct Case {
        const char* what;
        Mode::Enum mode;
        RealFloat frame, speed;
        // Empty when the frame can run on unchanged; otherwise the place to continue from, and
        // whether the direction turns or playback stops.
        std::optional<PlaybackStep> expected;
    };
    // The range is 10 to 110, so a round is 100 frames: looping takes 513 to 513 - 5 * 100 = 13.
    // Bouncing reflects the excess, 110 - 3 = 107, and each further 100 frames turn it once more.
    // An end counts only when moving towards it, and a frame a rounding error short of it has
    // already reached it.
    for (const auto& [what, mode, frame, speed, expected] : std::initializer_list<Case>{
             {"on its way", Mode::Once, 109.9f, 1, std::nullopt},
             {"leaving the low end", Mode::Once, 10, 1, std::nullopt},
             {"leaving the high end", Mode::Once, 110, -1, std::nullopt},
             {"stops at the high end", Mode::Once, 113, 1, {{.position = 110, .stops = true}}},
             {"stops at the low end", Mode::Once, 7, -1, {{.position = 10, .stops = true}}},
             {"loops", Mode::Loop, 113, 1, {{13}}},
             {"loops from the very end", Mode::Loop, 110, 1, {{10}}},
             {"loops many times", Mode::Loop, 513, 9, {{13}}},
             {"loops backwards", Mode::Loop, 7, -1, {{107}}},
             {"loops at infinite speed", Mode::Loop, INFINITY, 1, {{10}}},
             {"bounces", Mode::PingPong, 113, 1, {{107, true}}},
             {"bounces backwards", Mode::PingPong, 7, -1, {{13, true}}},
             {"bounces at the very end", Mode::PingPong, 110, 1, {{110, true}}},
             {"bounces just before it", Mode::PingPong, 109.99995f, 1, {{110, true}}},
             {"bounces twice", Mode::PingPong, 213, 1, {{13, false}}},
             {"bounces three times", Mode::PingPong, 313, 1, {{107, true}}},
             {"ping-pong from before the range", Mode::PingPong, 3, 1, {{10, false}}},
             {"an unknown mode runs on", static_cast<Mode::Enum>(7), 113, 1, std::nullopt},
         }) {
        SCOPED_TRACE(what);
        EXPECT_EQ(StepAtEnd(mode, 10, 110, frame, speed), expected);
        EXPECT_EQ(StepAtEnd(mode, 110, 10, frame, speed), expected);
    }
    // A range without length cannot loop, so it stops even in this mode.
    EXPECT_EQ(StepAtEnd(Mode::Loop, 5, 5, 8, 1), (PlaybackStep{.position = 5, .stops = true}));
}

TEST(PlayPercentageState, playsItsRangeInEveryMode) {
    using Mode = AnimationPlayMode;
    struct Case {
        const char* what;
        RealFloat duration, from, to, speed;
        Mode::Enum mode;
        std::array<RealFloat, 4> everyQuarterSecond;
        bool stillPlaying;
    };
    // Speed over duration is the share of the whole 0 to 1 covered in a second, not of the chosen
    // range: 0.8 falls to 0.55 in the first quarter second. The loop from 0.2 to 0.8 would reach
    // 0.95 in the third step and wraps by 0.6 to 0.35. The direction comes from the two ends, so
    // the sign of the speed has no effect.
    for (const Case& row : std::initializer_list<Case>{
             {"once", 1, 0, 1, 1, Mode::Once, {0.25f, 0.5f, 0.75f, 1}, false},
             {"once, falling", 1, 0.8f, 0.2f, 1, Mode::Once, {0.55f, 0.3f, 0.2f, 0.2f}, false},
             {"once, with a negative speed", 1, 0, 1, -1, Mode::Once, {0.25f, 0.5f, 0.75f, 1}, false},
             {"once, falling with a negative speed", 1, 0.8f, 0.2f, -1, Mode::Once, {0.55f, 0.3f, 0.2f, 0.2f}, false},
             {"loop", 1, 0.2f, 0.8f, 1, Mode::Loop, {0.45f, 0.7f, 0.35f, 0.6f}, true},
             {"loop, falling", 1, 0.8f, 0.2f, 1, Mode::Loop, {0.55f, 0.3f, 0.65f, 0.4f}, true},
             {"fast ping-pong", 1, 0, 1, 3, Mode::PingPong, {0.75f, 0.5f, 0.25f, 1}, true},
             {"several bounces a frame", 1, 0, 1, 9, Mode::PingPong, {0.25f, 0.5f, 0.75f, 1}, true},
             {"no way to go", 1, 0.5f, 0.5f, 1, Mode::Loop, {0.5f, 0.5f, 0.5f, 0.5f}, true},
             {"no time", 0, 0, 1, 1, Mode::PingPong, {1, 1, 1, 1}, true},
             {"no time and no speed", 0, 0, 1, 0, Mode::Once, {1, 1, 1, 1}, false},
         }) {
        SCOPED_TRACE(row.what);
        PlayPercentageState state;
        state.PlayRange(row.duration, row.from, row.to, row.speed, row.mode);
        for (const RealFloat expected : row.everyQuarterSecond) {
            state.BeginNewFrame(0.25f);
            EXPECT_NEAR(state.GetPercentage(), expected, 1e-6);
        }
        EXPECT_EQ(state.IsPlaying(), row.stillPlaying);
    }
}

TEST(PlayPercentageState, goesOnFromWhereItStands) {
    PlayPercentageState state;
    state.SetPercentage(0.75f);
    // kCurrent stands for the percentage shown at the moment, so the fall starts at 0.75.
    state.PlayRange(1, PlayPercentageState::kCurrent, 0, 1, AnimationPlayMode::Once);
    state.BeginNewFrame(0.25f);
    EXPECT_EQ(state.GetPercentage(), 0.5f);
}

struct AnimationPlayStateTest : testing::Test {
    AnimationPlayStateTest() {
        state->OnIteration.connect([this] { events += 'i'; });
        state->OnCompletion.connect([this] { events += 'c'; });
        state->OnDelay.connect([this] { events += 'd'; });
    }

    // Frames of a quarter second, in each of which four nodes update the state. Each adds a '.' to the events.
    void Frames(int count) {
        for (int frame = 0; frame < count; ++frame) {
            // Without a new frame here, the updates would count as repeats within the same one and
            // the state would not advance.
            Statistics::Instance().BeginFrame();
            for (int node = 0; node < 4; ++node) {
                state->Update(0.25f, 0);
            }
            events += '.';
        }
    }

    Ref<AnimationPlayState> state = MakeRef<AnimationPlayState>();
    std::string events;
};

TEST_F(AnimationPlayStateTest, advancesOnceAFrameAndReportsItsEndAFrameLater) {
    state->PlayRange(1, 0, 1, 1, AnimationPlayMode::Once, Interpolate::EaseInQuad);
    Frames(2);
    EXPECT_EQ(state->GetPercentage(), 0.25f);
    Frames(4);
    // The end is reached in the fourth frame, and the updates of the fifth report it.
    EXPECT_EQ(events, "....c..");
}

TEST_F(AnimationPlayStateTest, goesOnFromWhatItShowsWithAnyEasingAfterAnyOther) {
    for (int number = 0; number < Interpolate::FunctionCount; ++number) {
        SCOPED_TRACE(number);
        const auto easing = Interpolate::GetFunction(static_cast<Interpolate::Function>(number));
        // Runs through the easings in another order, so that easing 1 is followed by 7 and easing
        // 6 by 1.
        const auto next = Interpolate::GetFunction(static_cast<Interpolate::Function>(number * 7 % 41));
        state->PlayRange(1, 0, 1, 1, AnimationPlayMode::PingPong, easing);
        Frames(3);
        const RealFloat shown = state->GetPercentage();
        EXPECT_EQ(shown, easing(0.75f, 0, 1, 1));

        state->PlayRange(1, PlayPercentageState::kCurrent, 0, 1, AnimationPlayMode::Once, next);
        // No time has passed, so the new play must show exactly what the old one did, although its
        // easing would map the same progress to another value.
        EXPECT_EQ(state->GetPercentage(), shown);
        Frames(1);
        const RealFloat onItsWay = state->GetPercentage();
        state->SetPercentage(onItsWay);
        EXPECT_EQ(state->GetPercentage(), onItsWay);

        state->PlayRange(1, PlayPercentageState::kCurrent, 1, 1, AnimationPlayMode::Once, easing);
        Frames(8);
        EXPECT_EQ(state->GetPercentage(), 1);
    }
}

TEST_F(AnimationPlayStateTest, aPlayThatMovesNothingAsksForTheFrameThatReportsItsEnd) {
    state->PlayRange(1, 0, 0, 1, AnimationPlayMode::Once);
    // Cleared after PlayRange, so the flag can only come from the frame itself. If nothing asked
    // for another frame, the update that reports the end might not come.
    Dirty::ClearDirty();
    Frames(1);
    EXPECT_TRUE(Dirty::IsDirty());
    Frames(1);
    EXPECT_EQ(events, ".c.");
}

TEST_F(AnimationPlayStateTest, aSharedDelayTakesItsTimeAndEndsOnce) {
    state->PlayRange(0.5f, 0, 1, 1, AnimationPlayMode::Loop, nullptr, 1);
    Frames(3);
    EXPECT_EQ(state->GetPercentage(), 0);
    Frames(5);
    // The delay of 1 second ends in the fourth frame, which already moves the play by 0.25 / 0.5,
    // half a round. The fifth completes the round, the sixth reports it and the eighth reports the
    // next. If each of the four nodes counted the delay down, it would end in the first frame.
    EXPECT_EQ(events, "...d..i..i.");
}

TEST_F(AnimationPlayStateTest, pausedInItsDelayItRestsAndWaitsForTheRestLater) {
    state->PlayRange(1, 0, 1, 1, AnimationPlayMode::Once, nullptr, 1);
    Frames(2);
    state->Pause();
    Dirty::ClearDirty();
    Frames(4);
    EXPECT_FALSE(Dirty::IsDirty());
    EXPECT_TRUE(state->Proceed());
    EXPECT_FALSE(state->Proceed());
    Frames(3);
    // Two frames of the delay ran before the pause and two after it, so its end falls in the
    // eighth frame. That frame and the ninth move the play by 0.25 each.
    EXPECT_EQ(events, ".......d..");
    EXPECT_EQ(state->GetPercentage(), 0.5f);
}

TEST_F(AnimationPlayStateTest, aPauseLosesNoEndThatWasReachedBefore) {
    state->PlayRange(0.25f, 0, 1, 1, AnimationPlayMode::Once);
    Frames(1);
    // The play has already ended, so there is nothing to pause, yet the event still to come is
    // delivered.
    EXPECT_FALSE(state->Pause());
    Frames(1);
    EXPECT_EQ(events, ".c.");
}

TEST_F(AnimationPlayStateTest, aJumpDropsTheEventsStillToCome) {
    state->PlayRange(0.25f, 0, 1, 1, AnimationPlayMode::Once);
    Frames(1);
    state->SetPercentage(0.5f);
    Frames(1);
    EXPECT_EQ(events, "..");
}

TEST_F(AnimationPlayStateTest, aJumpInTheDelayShowsAtOnceAndDropsIt) {
    state->PlayRange(1, 0, 1, 1, AnimationPlayMode::Once, nullptr, 1);
    Frames(1);
    state->SetPercentage(0.5f);
    // Updated without beginning a new frame, as the jump has to show at once.
    EXPECT_TRUE(state->Update(0.25f, 0));
    Frames(5);
    EXPECT_EQ(events, "......");
}

}
}
