/*
 * Checks effects on a sprite in three respects: the alpha textures that wipes compute, what is
 * left of a sprite's effects after its scene is saved and loaded, and the host's say over blend
 * modes. Effects that need a texture share it through the current texture library under a name
 * made of their settings, so several tests look into that library or empty it.
 */
#include "drawables/EdgeSoft.h"
#include "drawables/effects/AntiAliasWipeEffect.h"
#include "drawables/effects/ColorCurveEffect.h"
#include "drawables/effects/DirectionalBlurEffect.h"
#include "drawables/effects/GaussianBlurEffect.h"
#include "drawables/effects/LayerBlendEffect.h"
#include "drawables/effects/LinearWipeEffect.h"

#include "content/LibraryManager.h"
#include "graphics/TextureLibrary.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace test;

// Good for textures of one byte per pixel only, as x is added to the row's start without a pixel
// size.
int AlphaAt(const Texture& texture, int x, int y) {
    return texture.Pixels.Value().Pointer()[y * texture.GetStride() + x];
}

// Without the using declaration, the override would hide the base class's other overloads of the
// same name.
struct VetoingHost : TestHost {
    using TestHost::IsOverridden;
    bool IsOverridden(MaterialProperty&, BlendMode::Enum mode) override { return mode == BlendMode::Screen; }
};

class EffectsTest : public ::testing::Test {
protected:
    static TextureLibrary& Library() { return LibraryManager::Instance().GetCurrentTextureLibrary(); }

    static void SoftenAll(AntiAliasWipeEffect& wipe) {
        wipe.Width = 6;
        wipe.Height = 7;
        wipe.Boundary = EdgeSoft::AllEdges;
        wipe.AADepth = 5;
    }

    List<Ref<Effect>> ReloadedEffects() {
        return tilano_cast<Sprite>(Reloaded(*scene)->GetChildren().front())->GetEffects();
    }

    // The engine is given the host's address, so the host must be declared first and be destroyed
    // last.
    VetoingHost host;
    ToolEngine engine{&host};
    Ref<Timeline> scene = MakeScene(100, 100);
    Ref<Sprite> sprite = AddSprite(*scene, {0, 0, 50, 100}, colors::kWhite);
};

TEST_F(EffectsTest, aLinearWipeRampsAcrossItsFeather) {
    struct Case {
        const char* what;
        RealFloat angle, completion, feather;
        int x, y, alpha;
    };
    // The edge lies at the completed part of the side it crosses, and the ramp reaches as far as
    // the feather to both sides of it: 50 percent of 100 rows is row 50, with the ramp from 40 to
    // 60 and 127 in the middle. So a wipe that has not begun already shows half alpha at its
    // border. The sprite is 50 wide, which puts 20 percent from the right at column 40.
    for (const Case& c : std::initializer_list<Case>{{"from the bottom: the edge begins", 0, 50, 10, 49, 40, 255},
                                                     {"from the bottom: its middle", 0, 50, 10, 0, 50, 127},
                                                     {"from the bottom: it ends", 0, 50, 10, 0, 60, 0},
                                                     {"from the top, hard: before", 180, 25, 0, 0, 24, 0},
                                                     {"from the top, hard: after", 180, 25, 0, 0, 25, 255},
                                                     {"from the left, not begun", 90, 0, 10, 0, 99, 127},
                                                     {"from the right", 270, 20, 5, 40, 99, 127},
                                                     {"far beyond its end", 270, 1e30f, 5, 0, 0, 0}}) {
        SCOPED_TRACE(c.what);
        LinearWipeEffect wipe;
        wipe.SetNode(sprite);
        wipe.Angle = c.angle;
        wipe.Completion = c.completion;
        wipe.Feather = c.feather;
        EXPECT_EQ(AlphaAt(*wipe.CreateTexture(), c.x, c.y), c.alpha);
    }
}

TEST_F(EffectsTest, aWipeThatDescribesNoTextureMakesNone) {
    LinearWipeEffect linear;
    EXPECT_FALSE(linear.CreateTexture());
    // With a sprite there is a size to work with, so what stops the second attempt is the slanted
    // angle.
    linear.SetNode(sprite);
    linear.Angle = 45;
    EXPECT_FALSE(linear.CreateTexture());

    // A test of the product alone would not do: -4 * -4 is a positive 16, and 65536 * 65537 wraps
    // to 65536 in 32 bits.
    for (const SizeI size : {SizeI{0, 4}, SizeI{-4, -4}, SizeI{9000, 9000}, SizeI{1 << 16, (1 << 16) + 1}}) {
        AntiAliasWipeEffect soft;
        soft.Width = size.width;
        soft.Height = size.height;
        EXPECT_FALSE(soft.CreateTexture());
    }
}

TEST_F(EffectsTest, equalWipesShareOneTexture) {
    AddEffect<AntiAliasWipeEffect>(*sprite, SoftenAll);
    AddEffect<AntiAliasWipeEffect>(*sprite, SoftenAll);
    EXPECT_EQ(Library().Size(), 1u);

    // The name holds the depth as it was set, 5, although no more than three lines are softened.
    const Ref<Texture> shared = Library().FindRef(NameHash("AntiAliasWipeEffect_W6_H7_B15_D5"));
    ASSERT_TRUE(shared);
    EXPECT_EQ(AlphaAt(*shared, 5, 3), 50);
    // Column 3 is the third from the right and would allow 200, but row 5 is the second from the
    // bottom and caps it at 100.
    EXPECT_EQ(AlphaAt(*shared, 3, 5), 100);
    EXPECT_EQ(AlphaAt(*shared, 2, 3), 200);
}

TEST_F(EffectsTest, aLinearWipeDisplacesSoftEdgesAsItLoads) {
    AddEffect<AntiAliasWipeEffect>(*sprite, SoftenAll);
    AddEffect<LinearWipeEffect>(*sprite, [](auto& wipe) { wipe.Completion = 50; });
    const auto loaded = ReloadedEffects();
    ASSERT_EQ(loaded.size(), 1u);
    EXPECT_EQ(loaded.front()->GetType(), LinearWipeEffect::s_ClassNameHash);
}

TEST_F(EffectsTest, thoseWithoutATextureOrARegisteredClassAreDroppedAsTheyLoad) {
    AddEffect<AntiAliasWipeEffect>(*sprite, SoftenAll);
    AddEffect<ColorCurveEffect>(*sprite, [](auto& curve) { curve.TextureID = 77; });
    AddEffect<DirectionalBlurEffect>(*sprite, [](auto& blur) { blur.Magnitude = 2; });
    AddEffect<GaussianBlurEffect>(*sprite, [](auto& blur) { blur.BlurDiameter = 8; });
    // Must come after the effects are added, as the wipe puts its texture into the library, and
    // before the reload, which then finds neither that texture nor number 77.
    Library().Clear();

    const CapturedTraces traces;
    const auto loaded = ReloadedEffects();
    ASSERT_EQ(loaded.size(), 1u);
    // The cast is to a reference, so an effect of another class would throw here instead of
    // passing unnoticed.
    EXPECT_EQ(dynamic_cast<GaussianBlurEffect&>(*loaded.front()).BlurDiameter.Value(), 8);
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Could not find alpha texture"));
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "library lookup failed"));
}

TEST_F(EffectsTest, theHostMayKeepABlendModeFromALayer) {
    LayerBlendEffect layer;
    // Add comes first so that there is a mode to keep: the host claims Screen for itself, and the
    // material stays at Add.
    for (const auto mode : {BlendMode::Add, BlendMode::Screen}) {
        layer.BlendMode = mode;
        layer.UpdateMaterialProperty(sprite->MaterialInstance);
        EXPECT_EQ(sprite->MaterialInstance.GetBlendMode(), BlendMode::Add);
    }
}

}
}
