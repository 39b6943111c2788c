/*
 * Draws a box below a root node and reads back the switches and parameters that the frame left in
 * its material. Tests set up lights, intensities or effects on the nodes, call Frame and compare.
 * Values have to be read after Frame, since stepping and drawing carry the state of the nodes into
 * the material. The test of the Z offset differs: it writes to the material directly and needs no
 * frame.
 */
#include "scene/lights/AmbientLight.h"
#include "scene/lights/ParallelLight.h"

#include "graphics/Texture.h"
#include "material/blocks/SelectorBlocks.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Stage.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using test::Add;

// A box with a built-in material, whose values the tests read after a frame.
struct LightingTest : testing::Test, test::ToolEngine, test::Stage {
    LightingTest() {
        EXPECT_TRUE(box->MaterialInstance.SetMaterial(materials::kTexture));
        box->AcceptsLights = true;
    }

    void Frame() {
        Step();
        Draw();
    }

    template <class Block>
    auto ValueOf(uint32_t id) {
        MaterialProperty& material = box->MaterialInstance;
        // Block has to match the kind of variable behind the id. The Z offset, for one, is a
        // vertex variable and cannot be read through Parameter.
        return *material.GetMaterialBlock<Block>(id)->GetProperty(material.GetInstanceHandle());
    }

    template <class T>
    T Parameter(uint32_t id) {
        return ValueOf<MaterialBlock_FragmentGlobalVariable<T>>(id);
    }

    template <class T = Vector4>
    bool IsOn(const MaterialSwitch& stage) {
        // A stage is on when its chooser holds the switch's own on value. T is the type the
        // chooser selects between, which is Vector3 for the three kinds of light.
        return ValueOf<MaterialBlock_Chooser<T>>(stage) == stage.on;
    }

    Ref<test::Box> box = Add<test::Box>(*root);
};

TEST_F(LightingTest, aPlainNodeSwitchesEveryStageOff) {
    // Both are switched on by hand first, so the frame has to clear them; merely leaving them
    // alone would not pass.
    box->MaterialInstance.SetEnabled(switches::kColorHSLAdjust, true);
    box->MaterialInstance.SetEnabled(switches::kColorCurve, true);
    Frame();
    for (const MaterialSwitch& stage :
         {switches::kOpacity, switches::kHighlight, switches::kLighting, switches::kShadowMap, switches::kShadowWrite,
          switches::kColorHSLAdjust, switches::kColorCurve}) {
        EXPECT_FALSE(IsOn(stage)) << String(stage.Text()).ToStdString();
    }
}

TEST_F(LightingTest, opacityHighlightAndLightReachTheMaterialExceptInTheShadowPass) {
    Add<AmbientLight>(*root);
    root->Opacity = 0.5f;
    root->Highlight = {1, 0, 0, 0.25f};
    box->CastsShadows = true;
    Frame();
    EXPECT_TRUE(IsOn(switches::kOpacity) && IsOn(switches::kHighlight) && IsOn(switches::kLighting));
    EXPECT_EQ(Parameter<RealFloat>(blocks::kOpacity), 0.5f);
    EXPECT_EQ(Parameter<Color>(blocks::kHighlight), (Color{1, 0, 0, 0.25f}));

    // The same nodes are drawn again unchanged, so the difference comes from the device mode
    // alone.
    device.SetShadowMapMode();
    Frame();
    EXPECT_FALSE(IsOn(switches::kOpacity) || IsOn(switches::kHighlight) || IsOn(switches::kLighting));
    EXPECT_TRUE(IsOn(switches::kShadowWrite));
}

TEST_F(LightingTest, eachKindOfLightNeedsItsSourceAndSomeIntensity) {
    const auto kindsOn = [&] {
        Frame();
        return std::array{IsOn<Vector3>(switches::kAmbient), IsOn<Vector3>(switches::kDiffuse),
                          IsOn<Vector3>(switches::kSpecular)};
    };
    Add<AmbientLight>(*root)->Intensity = 0.5f;
    box->AmbientIntensity = 0.5f;
    EXPECT_EQ(kindsOn(), (std::array{true, false, false}));
    // Light and box both bring 0.5, so the colour channels come to 0.5 * 0.5 = 0.25, while alpha
    // stays at 0.5 and does not take both factors.
    EXPECT_EQ(Parameter<Color>(blocks::kAmbientLightColor), (Color{0.25f, 0.25f, 0.25f, 0.5f}));

    Add<ParallelLight>(*root);
    EXPECT_EQ(kindsOn(), (std::array{true, true, true}));
    // A tiny intensity counts as none: 0.0005 switches ambient off although its light is still
    // there. Specular was not touched and stays on.
    box->AmbientIntensity = 0.0005f;
    box->DiffuseIntensity = 0;
    EXPECT_EQ(kindsOn(), (std::array{false, false, true}));
}

TEST_F(LightingTest, theWayToTheLightIsGivenInTheNodesOwnSpace) {
    Add<ParallelLight>(*root)->Rotation = {0, 1, 0, 1};  // shines along +x
    box->Rotation = {0, 0, 1, 1};                        // its y runs along -x
    box->Scale = {0.01f, 0.01f, 0.01f};
    Frame();
    // The light shines along +x, so the way back to it is -x in the world, which is +y for the
    // turned box. The result has length one in spite of the scale of 0.01 and rotations that are
    // not of unit length.
    EXPECT_LT((Parameter<Vector3>(blocks::kLightDirection) - Vector3{0, 1, 0}).Length(), 1e-5);
}

TEST_F(LightingTest, shadowsAreOffUntilTheLightHasItsMap) {
    struct Shadowing : ParallelLight {
        // Returns null until the test fills map, which plays the part of a failed allocation.
        Ref<Texture> GetShadowMap(GraphicsDevice&) override { return map; }
        Ref<Texture> map;
    };
    const test::CapturedTraces traces;
    const auto light = Add<Shadowing>(*root);
    light->CastsShadows = true;
    box->AcceptsShadows = true;
    Frame();
    EXPECT_FALSE(IsOn(switches::kShadowMap));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Shadow map allocation failed?"));

    light->map = MakeRef<Texture>();
    light->map->Width = 4;
    light->map->Height = 2;
    Frame();
    EXPECT_TRUE(IsOn(switches::kShadowMap));
    EXPECT_EQ(box->MaterialInstance.GetTexture(blocks::kShadowMap), light->map);
    // One texel is 1 / 4 of the width and 1 / 2 of the height of the 4 by 2 map.
    EXPECT_EQ(Parameter<Vector2>(blocks::kShadowMapTexelSize), (Vector2{0.25f, 0.5f}));
}

// Lays its colour over a material, or over a node that has none.
class Tint : public Effect {
    MORVIK_EFFECT(Tint, Effect)

public:
    explicit Tint(const Color& color = {}) : TintColor(color) { m_properties.Register("TintColor", &TintColor); }

    void Push(GraphicsDevice& device) override { device.PushColorBlend(this); }
    void Pop(GraphicsDevice& device) override { device.PopColorBlend(); }
    void UpdateMaterialProperty(TransformNode* node) override { node->SetOverlayColor(TintColor.Value()); }
    void UpdateMaterialProperty(MaterialProperty& material) override {
        material.SetFragmentParameter(blocks::kColorOverlay, TintColor.Value());
    }

    PrimitiveProperty<Color> TintColor;
};

TEST_F(LightingTest, theEffectOfATimelineWinsOverTheNodesOwn) {
    struct WithoutMaterial : test::Box {
        WithoutMaterial() { m_renderObject = MakeRef<RenderObject>(); }
    };
    const auto plain = Add<WithoutMaterial>(*root);
    const auto expectBoth = [&](const Color& color) {
        Frame();
        EXPECT_EQ(Parameter<Color>(blocks::kColorOverlay), color);
        EXPECT_EQ(plain->GetOverlayColor(), color);
    };
    const Tint red({1, 0, 0, 1});
    box->AddEffect(&red);
    plain->AddEffect(&red);
    expectBoth(red.TintColor.Value());

    const Tint blue({0, 0, 1, 1});
    root->AddEffect(&blue);
    // Red is still attached to both nodes here, so blue has to override it rather than fill a gap.
    expectBoth(blue.TintColor.Value());
}

TEST_F(LightingTest, aDrawWithoutADepthHasNoZOffset) {
    RenderableNode::SetZOffset(box->MaterialInstance, 0.25f);
    EXPECT_TRUE(IsOn(switches::kZOffset));
    EXPECT_EQ(ValueOf<MaterialBlock_VertexGlobalVariable<RealFloat>>(blocks::kZOffset), 0.25f);
    // kNoDepth is a marker and not an offset: it clears the switch that the call above set.
    RenderableNode::SetZOffset(box->MaterialInstance, DrawParams::kNoDepth);
    EXPECT_FALSE(IsOn(switches::kZOffset));
}

}
}
