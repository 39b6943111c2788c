/*
 * Clips a full-surface rectangle with polygon masks and writes the result as four characters, one
 * for each column of 16 pixels. A test passes Paint a function that pushes or pops masks; Paint
 * runs it inside a draw, fills the surface with red and samples the columns. Masks are often left
 * pushed at the end, so the expected patterns count on the next picture starting with none. Every
 * test runs with the material system on and off and expects the same.
 */
#include "gl2/graphics/tests/Quads.h"

#include "scene/Mask.h"
#include "testing/engine/SettingsFile.h"

namespace morvik::tilano {
namespace {

// Of the columns of the surface, the first mask covers 0 and 1, and the second 1 and 2.
constexpr RectangleF kFirst{0, 0, 32, 48};
constexpr RectangleF kSecond{16, 0, 48, 48};

class StencilMasksTest : public ::testing::TestWithParam<bool> {
protected:
    Ref<Mask> MakeMask(const RectangleF& area, MaskMode::Enum mode) {
        const auto mask = MakeRef<Mask>();
        mask->Mode = mode;
        mask->Type = MaskType::ConvexPolygon;
        // A single keyframe at time 0 gives the mask a fixed shape without any animation.
        mask->AddKeyframe(0, Corners(area));
        return mask;
    }

    void Apply(Mask* mask, MaskDrawType type) {
        GraphicsDeviceGL2& device = m_engine.Device();
        // Takes the viewport of the device as it is at the moment of the call, so this belongs
        // inside a draw.
        device.DrawMask(mask, {.modelViewProjection = m_engine.PixelsToClipSpace(), .viewport = device.GetViewport()},
                        type);
    }

    // Sets masks, paints everything, and tells for each column whether the paint came through.
    std::string Paint(const std::function<void()>& setMasks) {
        const test::Picture picture = m_engine.Draw([&] {
            setMasks();
            m_engine.Device().DebugRect(kSurface, {}, m_engine.PixelsToClipSpace(), kRedColor);
        });
        std::string columns;
        // The x values are the middles of the columns, away from the edges of the masks. A colour
        // that is neither red nor black becomes a question mark, which no expected pattern
        // contains.
        for (const int x : {8, 24, 40, 56}) {
            columns += picture.Shows(x, 10, kRed) ? '#' : picture.Shows(x, 10, kBlack) ? '.' : '?';
        }
        return columns;
    }

private:
    // Declared before the engine, so that the setting is in place when the engine starts.
    test::SettingsFile m_settings{GetParam() ? "" : "<EnableMaterialSystem>false</EnableMaterialSystem>"};
    test::GraphicsEngine m_engine;
};

TEST_P(StencilMasksTest, aFirstMaskThatTakesAwayTakesFromEverything) {
    // With nothing to combine with, only Subtract differs: it takes its area from the whole
    // surface, while the others leave just their area open.
    for (const auto& [mode, expected] : {std::pair{MaskMode::Add, "##.."},
                                         {MaskMode::Subtract, "..##"},
                                         {MaskMode::Intersect, "##.."},
                                         {MaskMode::Difference, "##.."}}) {
        EXPECT_EQ(Paint([&] { Apply(MakeMask(kFirst, mode), MaskDrawType::Push); }), expected) << mode;
    }
}

TEST_P(StencilMasksTest, theSecondMaskCombinesWithTheFirstByItsMode) {
    // Makes sure that the setting took effect; otherwise both runs would test the same path.
    ASSERT_EQ(ShaderPolicyManager::IsMaterialSystemEnabled(), GetParam());
    // The first mask is ##.. and the second .##., so the modes give their union, the first without
    // the second, their overlap, and what exactly one of them covers.
    for (const auto& [mode, expected] : {std::pair{MaskMode::Add, "###."},
                                         {MaskMode::Subtract, "#..."},
                                         {MaskMode::Intersect, ".#.."},
                                         {MaskMode::Difference, "#.#."}}) {
        const auto pushBoth = [&] {
            Apply(MakeMask(kFirst, MaskMode::Add), MaskDrawType::Push);
            Apply(MakeMask(kSecond, mode), MaskDrawType::Push);
        };
        EXPECT_EQ(Paint(pushBoth), expected) << mode;
    }
}

TEST_P(StencilMasksTest, aPoppedMaskStopsClipping) {
    const Ref<Mask> first = MakeMask(kFirst, MaskMode::Add);
    const Ref<Mask> inner = MakeMask(kSecond, MaskMode::Intersect);
    // Pops go in the reverse order of the pushes, with the same mask objects. Each function below
    // repeats the one before it and adds a step, because every picture is drawn from the start.
    const auto popInner = [&] {
        Apply(first, MaskDrawType::Push);
        Apply(inner, MaskDrawType::Push);
        Apply(inner, MaskDrawType::Pop);
    };
    const auto popBoth = [&] {
        popInner();
        Apply(first, MaskDrawType::Pop);
    };
    const auto pushAnother = [&] {
        popBoth();
        Apply(MakeMask(kSecond, MaskMode::Add), MaskDrawType::Push);
    };
    EXPECT_EQ(Paint(popInner), "##..");
    EXPECT_EQ(Paint(popBoth), "####");
    // After both pops a new mask counts as a first one again. Had the first left anything in the
    // stencil, column 0 would be open too.
    EXPECT_EQ(Paint(pushAnother), ".##.");
}

INSTANTIATE_TEST_SUITE_P(MaterialSystem, StencilMasksTest, ::testing::Bool());

}
}
