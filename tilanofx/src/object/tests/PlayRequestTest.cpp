/*
 * Checks that StartedAt settles a request into a start, an end and a speed whose sign follows the
 * direction of the range. The sign that was asked for counts only where a marker's range is built,
 * since there it picks which end comes first.
 */
#include "object/PlayRequest.h"

#include <gtest/gtest.h>

namespace morvik::fx {
namespace {

TEST(PlayRequest, runsTheWayOfItsRange) {
    constexpr RealFloat kHere = PlayRequest::kCurrentFrame;
    const tilano::Marker ten{u"Ten", 20, 11};
    const tilano::Marker point{u"Point", 20, 0};
    const PlayRequest forwards{.speed = 2};
    const PlayRequest backwards{.speed = -2};

    struct Case {
        const char* what;
        PlayRequest asked;
        RealFloat start, end, speed;
    };
    // The marker starts at 20 and has 11 frames, so its last is 20 + 11 - 1 = 30. Parts are
    // measured over those 10 steps: 0.25 gives 22.5 and 0.5 gives 25. Frame 7 stands in for kHere.
    for (const auto& [what, asked, start, end, speed] : std::initializer_list<Case>{
             {"a falling range", {.startFrame = 50, .endFrame = 10, .speed = 2}, 50, 10, -2},
             {"a rising range with a negative speed", {.startFrame = 10, .endFrame = 50, .speed = -2}, 10, 50, 2},
             {"from the current frame", {.startFrame = kHere, .endFrame = 3, .speed = 2}, 7, 3, -2},
             {"to the current frame", {.startFrame = 3, .endFrame = kHere, .speed = 2}, 3, 7, 2},
             {"a marker", forwards.OverMarker(ten), 20, 30, 2},
             {"a marker backwards", backwards.OverMarker(ten), 30, 20, -2},
             {"a marker without a length", forwards.OverMarker(point), 20, 20, -2},
             {"a part of a marker", backwards.OverPartOf(ten, 0.25f, 0.5f), 22.5f, 25, 2},
             {"a part of a marker backwards", forwards.OverPartOf(ten, 1, 0.5f), 30, 25, -2},
         }) {
        SCOPED_TRACE(what);
        const PlayRequest run = asked.StartedAt(7);
        EXPECT_EQ(std::tuple(run.startFrame, run.endFrame, run.speed), std::tuple(start, end, speed));
    }
}

}
}
