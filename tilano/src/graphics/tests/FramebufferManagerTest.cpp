/*
 * Checks which framebuffers a pool hands out again, when it has to make new ones, and how a pixel
 * ratio is split into a mip level and a remainder. The fixture registers a test type under the
 * name Framebuffer before anything is obtained.
 */
#include "graphics/FramebufferManager.h"

#include "core/registry/ClassFactory.h"
#include "testing/SizeOnlyFramebuffer.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

class FramebufferPool : public testing::Test {
protected:
    FramebufferPool() { ClassFactory::Instance().AddType<test::SizeOnlyFramebuffer>(u"Framebuffer"); }

    Ref<Framebuffer> Obtain(uint32_t width, uint32_t height) {
        return pool.Obtain({static_cast<RealFloat>(width), static_cast<RealFloat>(height), 0}, 1, {width, height});
    }

    FramebufferManager pool;
};

TEST_F(FramebufferPool, matchesByShapeAndRoughSize) {
    struct Case {
        const char* what;
        Vector3 target;
        RealFloat ratio;
        bool matches;
    };
    const Ref<Framebuffer> framebuffer = Obtain(1024, 512);
    // The ratio scales the target before the comparison: 500 x 250 at 2 is 1000 x 500, just as in
    // the first case.
    for (const auto& [what, target, ratio, matches] :
         std::initializer_list<Case>{{"a little smaller", {1000, 500}, 1, true},
                                     {"another shape", {1000, 600}, 1, false},
                                     {"much smaller", {800, 400}, 1, false},
                                     {"scaled up to it", {500, 250}, 2, true},
                                     {"empty", {0, 0}, 1, false}}) {
        SCOPED_TRACE(what);
        EXPECT_EQ(FramebufferManager::MatchFrameForTargetSize(framebuffer, target, ratio), matches);
    }
}

TEST_F(FramebufferPool, handsOutTheNineMostRecentOnceEach) {
    std::vector<Ref<Framebuffer>> made;
    // All ten exist before the first goes back, so they are ten different objects.
    std::generate_n(std::back_inserter(made), 10, [&] { return Obtain(64, 64); });
    for (Ref<Framebuffer> framebuffer : made) {
        // Empties the handle it is given. The loop variable is a copy, so made keeps its
        // references for the comparisons below.
        pool.Recyle(framebuffer);
        EXPECT_FALSE(framebuffer);
        pool.Recyle(framebuffer);
    }

    // The last one returned comes out first, from made[9] down to made[1]; made[0] was pushed out
    // by the tenth.
    for (size_t index = 9; index > 0; --index) {
        EXPECT_EQ(Obtain(64, 64), made[index]);
    }
    EXPECT_NE(Obtain(64, 64), made[0]);
}

TEST_F(FramebufferPool, givesNullWhenNoneCanBeCreated) {
    EXPECT_FALSE(Obtain(0, 64));
}

TEST(Framebuffer, choosesTheLevelThatIsNoLargerThanTheTarget) {
    constexpr RealFloat infinity = std::numeric_limits<RealFloat>::infinity();
    struct Case {
        RealFloat ratio;
        unsigned level;
        RealFloat left;
    };
    // The cases are copied because the call changes ratio, leaving what the level does not cover:
    // 2.5 at level 2 leaves 2.5 / 4 = 0.625.
    for (auto [ratio, level, left] : std::initializer_list<Case>{
             {0.3f, 0, 0.3f}, {1, 0, 1}, {2, 1, 1}, {2.5f, 2, 0.625f}, {infinity, 0, infinity}}) {
        SCOPED_TRACE(ratio);
        EXPECT_EQ(Framebuffer::GetMipLevelForPixelRatio(ratio), level);
        EXPECT_EQ(ratio, left);
    }
}

}
}
