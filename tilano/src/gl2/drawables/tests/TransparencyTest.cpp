// A picture looks the same whether or not its colours are stored multiplied by their alpha, and what is clear in it
// leaves what lies behind alone: whatever shows it, with whatever look. When it fades, all of it fades alike. A look
// shows on every road that a sprite takes, from a file and in copies, and leaves no trace when it goes.

#include "drawables/effects/ColorAdjustEffect.h"
#include "drawables/effects/ColorBlendEffect.h"
#include "drawables/effects/ColorCurveEffect.h"
#include "drawables/effects/GaussianBlurEffect.h"
#include "drawables/effects/LayerBlendEffect.h"
#include "drawables/effects/LinearWipeEffect.h"
#include "drawables/particles/ParticleSystemInstance.h"
#include "gl2/drawables/tests/DrawingRoads.h"
#include "scene/lights/AmbientLight.h"
#include "scene/lights/ParallelLight.h"
#include "testing/engine/Content.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Stage.h"
#include "testing/engine/Texts.h"
#include "text/rich/RichTextImage.h"

namespace morvik::tilano {
namespace {

using namespace test;

// 48 by 32 pixels around the middle of the scene, the size of the striped texture below, so one
// texel falls on one pixel.
constexpr RectangleI kArea{8, 8, 56, 40};

// A way to show a texture. The function puts a new node into the scene and returns it, so that the
// caller can fade it and give it a look.
struct Drawable {
    const char* name;
    Ref<RenderableNode> (*add)(Node& scene, const Ref<Texture>& texture);
    // Where this is false, the checks of the reloaded scene and of the copy are left out.
    bool isStored = true;  // with all that it shows
    // Only these have to show a visible change for a look. The others must still fade evenly,
    // match for both kinds of texture and lose the look without a trace.
    bool takesEveryLook = false;
};

Ref<RenderableNode> AddPlainSprite(Node& scene, const Ref<Texture>& texture) {
    return AddSprite(scene, kArea, texture);
}

Ref<RenderableNode> AddSoftSprite(Node& scene, const Ref<Texture>& texture) {
    const auto sprite = AddSprite(scene, kArea, texture);
    sprite->AntiAliased = true;
    return sprite;
}

Ref<RenderableNode> AddDropShadow(Node& scene, const Ref<Texture>& texture) {
    const auto sprite = AddSprite(scene, kArea, texture);
    sprite->MaterialInstance.SetMaterial(materials::kDropShadow);
    // The shadow shows this colour and not that of the texture, and is half clear even where the
    // texture is solid.
    sprite->MaterialInstance.SetFragmentParameter(blocks::kDropShadowColor, Color{1, 0, 0, 0.5f});
    sprite->SetTexture(texture);
    return sprite;
}

Ref<RenderableNode> AddFrame(Node& scene, const Ref<Texture>& texture) {
    return AddNinePatch(scene, {kArea.Width(), kArea.Height()}, texture, {{1, 1}});
}

Ref<RenderableNode> AddMesh(Node& scene, const Ref<Texture>& texture) {
    const auto cube = AddCube(scene, {32, 24, 0}, 24);
    cube->MaterialInstance.SetTexture(blocks::kDiffuseMap, texture);
    return cube;
}

Ref<RenderableNode> AddBackOfMesh(Node& scene, const Ref<Texture>& texture) {
    const auto cube = AddCube(scene, {32, 24, 0}, 24);
    cube->MaterialInstance.SetMaterial(materials::kBackFaceLighting);
    cube->MaterialInstance.SetTexture(blocks::kDiffuseMap, texture);
    // The blend colour has a switch besides its value, and both are set here.
    cube->MaterialInstance.SetEnabled(switches::kBlendColor, true);
    cube->MaterialInstance.SetFragmentParameter(blocks::kBlendColor, Color{0, 0, 1, 0.5f});
    return cube;
}

Ref<RenderableNode> AddParticles(Node& scene, const Ref<Texture>& texture) {
    const auto emitter = MakeRef<ParticleEmitter>();
    emitter->spawnRate = RealDistribution::Constant(1);
    emitter->lifetime = RealDistribution::Constant(100);
    // One particle, without a velocity and with a lifetime of 100 seconds, is there in all the
    // frames that follow its birth. The 2 seconds that Draw lets pass are enough for that birth at
    // one a second.
    emitter->maxSpawnCount = 1;
    emitter->startPosition = Vector3Distribution::Constant({32, 24, 0});
    emitter->scale = Vector3Distribution::Constant({24, 24, 1});
    emitter->alpha = RealDistribution::Constant(0.5f);
    emitter->textureMode = 1;
    emitter->texture = texture;
    const auto system = ClassFactory::Instance().Create<ParticleSystem>(NameHash("ParticleSystem"));
    system->AddEmitter(emitter);
    const auto instance = Add<ParticleSystemInstance>(scene);
    instance->SetSystem(system);
    return instance;
}

Ref<RenderableNode> AddPictureInText(Node& scene, const Ref<Texture>& texture) {
    const auto text = AddText(scene, 20, {10, 30});
    text->Color = Color{1, 1, 1, 0.5f};
    text->SetContent(MakeRef<RichTextImage>(texture, RichTextImageVerticalAlignment::Bottom));
    // Comes after the content is set, since it is the content that has to be laid out.
    FinishLayouts();
    return text;
}

constexpr Drawable kDrawables[] = {
    {.name = "sprite", .add = AddPlainSprite, .takesEveryLook = true},
    {.name = "sprite with soft edges", .add = AddSoftSprite, .takesEveryLook = true},
    {"drop shadow", AddDropShadow},
    {"nine-patch", AddFrame},
    {"mesh", AddMesh},
    {"back of a mesh", AddBackOfMesh, /*isStored=*/false},
    {"particle", AddParticles, /*isStored=*/false},
    {"picture in a text", AddPictureInText, /*isStored=*/false},
};

void RemoveAllEffects(TransformNode& node) {
    // Names the base class of the effects, so that one function undoes looks made from different
    // ones.
    node.RemoveEffects(Effect::s_ClassNameHash);
}

// A change to a node and the way back. Both take any TransformNode, because the tests give a look
// to the drawable and then to the whole timeline. After undo the node must draw as if apply had
// never run.
struct Look {
    const char* name;
    std::function<void(TransformNode&)> apply;
    std::function<void(TransformNode&)> undo = RemoveAllEffects;
    bool needsMaterials = false;  // the built-in program leaves it out
};

// Makes a look from either of two effects that have a blend mode. The overlay works on every road,
// while the layer blend needs materials.
template <class E>
Look Mode(const char* name, BlendMode::Enum mode) {
    constexpr bool isOverlay = std::is_same_v<E, ColorBlendEffect>;
    const auto apply = [=](TransformNode& node) {
        AddEffect<E>(node, [&](auto& effect) {
            // Compiled for the overlay alone, so the other effect needs no member OverlayColor.
            if constexpr (isOverlay) {
                effect.OverlayColor = Color{0, 1, 0.5f, 0.5f};
            }
            effect.BlendMode = mode;
        });
    };
    return {.name = name, .apply = apply, .needsMaterials = !isOverlay};
}

// Whatever a light does, and not so much that a channel would be full.
void Light(TransformNode& node) {
    // The cast gives null for a node of another kind, which is then left as it is.
    if (auto* lit = tilano_cast<RenderableNode>(&node)) {
        lit->AcceptsLights = true;
        lit->AmbientIntensity = 0.5f;
        lit->DiffuseIntensity = 0.25f;
        lit->SpecularIntensity = 0.25f;
        lit->Shininess = 2;
        lit->Metal = 0.5f;
        lit->CastsShadows = true;
        lit->ShadowSoftness = 1;
        lit->AcceptsShadows = true;
    }
}

void Unlight(TransformNode& node) {
    if (auto* lit = tilano_cast<RenderableNode>(&node)) {
        // The other values stay as Light set them, so none of them may show on a node that accepts
        // no lights.
        lit->AcceptsLights = false;
    }
}

const std::vector<Look>& Looks() {
    // Made once and never destroyed, so references to its elements hold until the program ends.
    // The plain look has to stay first: the tests take it by index 0 and recognise it by its
    // address.
    static const auto& looks = *new std::vector<Look>{
        {"plain", [](TransformNode&) {}},
        {.name = "lit with gloss", .apply = Light, .undo = Unlight, .needsMaterials = true},
        {.name = "lighter",
         .apply = [](TransformNode& node) { AddEffect<ColorAdjustEffect>(node, [](auto& e) { e.Lightness = 0.5f; }); },
         .needsMaterials = true},
        {.name = "negative",
         .apply =
             [](TransformNode& node) {
                 // Entry x holds white less x in each colour channel: entry 0 is white, entry 255
                 // is black. The lowest byte of the factor is zero, so alpha stays full.
                 const auto negative = MakeTexture(256, 1, [](int x, int) { return colors::kWhite - x * 0x01010100u; });
                 AddEffect<ColorCurveEffect>(node, [&](auto& curve) { curve.setTexture(negative); });
             },
         .needsMaterials = true},
        {"blurred",
         [](TransformNode& node) { AddEffect<GaussianBlurEffect>(node, [](auto& blur) { blur.BlurDiameter = 8; }); }},
        {.name = "half wiped",
         .apply = [](TransformNode& node) { AddEffect<LinearWipeEffect>(node, [](auto& e) { e.Completion = 50; }); },
         .needsMaterials = true},
        Mode<ColorBlendEffect>("overlaid", BlendMode::Normal),
        Mode<ColorBlendEffect>("overlaid by adding", BlendMode::Add),
        Mode<ColorBlendEffect>("overlaid by multiplying", BlendMode::Multiply),
        Mode<ColorBlendEffect>("overlaid by screening", BlendMode::Screen),
        Mode<ColorBlendEffect>("overlaid by exclusion", BlendMode::Exclusion),
        Mode<LayerBlendEffect>("adding", BlendMode::Add),
        Mode<LayerBlendEffect>("multiplying", BlendMode::Multiply),
        Mode<LayerBlendEffect>("screening", BlendMode::Screen),
        Mode<LayerBlendEffect>("excluding", BlendMode::Exclusion),
    };
    return looks;
}

class TransparencyTest : public RoadTest {
protected:
    // Null draws only what lies behind.
    Picture Draw(const Drawable* drawable, const Look& look, RealFloat opacity, uint32_t texel, bool premultiplied) {
        const auto texture = MakePlainTexture(3, 3, texel);
        // Says how the texel is to be read. The colour itself is not converted, so the caller
        // passes it already in that form.
        texture->Premultiply = premultiplied;
        return Draw(drawable, look, opacity, texture);
    }

    Picture Draw(const Drawable* drawable, const Look& look, RealFloat opacity, const Ref<Texture>& texture) {
        // Each picture gets a new scene, so nothing is left of the look before. Scene and node
        // remain after the call for tests that go on with them.
        scene = MakeScene(64, 48);
        // Both lights are there for every look, and a drawable that does not accept them should
        // not change.
        AddNode<AmbientLight>(scene, u"Light");
        AddNode<ParallelLight>(scene, u"Sun")->Rotation = Quaternion{1, 0, 0, 0};  // shines into the screen
        // Added before the backdrop, and so in front of it.
        node = drawable ? drawable->add(*scene, texture) : nullptr;
        if (node) {
            node->Opacity = opacity;
            look.apply(*node);
        }
        AddSprite(*scene, {-8, -8, -4, -4}, texture);  // starts a batch, which the drawable may join
        AddSprite(*scene, {0, 0, 64, 48}, 0x604020ff);
        engine.DrawFrame(*scene);
        return engine.DrawFrame(*scene, 2);  // a particle is born
    }

    // Belongs to the latest call of Draw, and is null if that drew only what lies behind.
    Ref<RenderableNode> node;
};

INSTANTIATE_TEST_SUITE_P(, TransparencyTest, kAllRoads, NameOfRoad);

TEST_P(TransparencyTest, isTheSameFromStraightAndPremultipliedPictures) {
    const Picture behind = Draw(nullptr, Looks()[0], 1, 0, false);
    for (const Drawable& drawable : kDrawables) {
        for (const Look& look : Looks()) {
            for (const RealFloat opacity : {1.0f, 0.5f}) {
                SCOPED_TRACE(std::string(drawable.name) + ", " + look.name + ", at " + std::to_string(opacity));
                // Red 0xff and green 0x80 at alpha 0x80 become 0x80 and 0x40 once multiplied,
                // which is the premultiplied texel two lines below.
                const Picture straight = Draw(&drawable, look, opacity, 0xff800080, false);
                // Without this, two pictures that both lack the drawable would match and prove
                // nothing.
                EXPECT_FALSE(straight.Matches(behind)) << "nothing is drawn";
                EXPECT_TRUE(Draw(&drawable, look, opacity, 0x80400080, true).Matches(straight));
                // Clear, but with a colour still stored under the zero alpha. None of it may show,
                // even when a look blurs or recolours the texture.
                EXPECT_TRUE(Draw(&drawable, look, opacity, 0xff800000, false).Matches(behind)) << "straight";
                EXPECT_TRUE(Draw(&drawable, look, opacity, 0x00000000, true).Matches(behind)) << "premultiplied";
            }
        }
    }
}

// The mean of two pictures, channel by channel and rounded down: 0xe0 and 0x60 give 0xa0. Both
// must have the same size, as the pixels are paired by index.
Picture EvenMix(const Picture& a, const Picture& b) {
    std::vector<uint8_t> rows;
    const std::vector<uint32_t> others = b.Pixels();
    for (size_t index = 0; const uint32_t pixel : a.Pixels()) {
        const uint32_t other = others[index++];
        // From the top byte down, so the bytes are stored as red, green, blue, alpha.
        for (const int shift : {24, 16, 8, 0}) {
            rows.push_back(((pixel >> shift & 0xff) + (other >> shift & 0xff)) / 2);
        }
    }
    return Picture::FromTopRow(a.Width(), a.Height(), rows);
}

// Too dark for a sum of colours to reach white.
Ref<Texture> MakeDarkStripes() {
    // The brightest channel, 0x80, and the 0x60 of the backdrop add up to 0xe0. The three fields
    // differ, so a picture that is turned or shifted would show.
    return MakeTexture(48, 32, [](int x, int y) { return x < 24 ? 0x804020ff : y < 16 ? 0x008040ff : 0x202080ff; });
}

TEST_P(TransparencyTest, atHalfItsOpacityAPictureIsMixedEvenlyWithWhatLiesBehind) {
    const auto texture = MakeDarkStripes();
    const Picture behind = Draw(nullptr, Looks()[0], 1, texture);
    for (const Drawable& drawable : kDrawables) {
        for (const Look& look : Looks()) {
            SCOPED_TRACE(std::string(drawable.name) + ", " + look.name);
            const Picture whole = Draw(&drawable, look, 1, texture);
            // Fading has to scale the whole effect of a look and not just its colour. When adding,
            // 0x80 over 0x60 gives 0xe0, and at half opacity 0xa0, which is the mean of 0xe0 and
            // 0x60. A sum cut off at white would break this rule.
            EXPECT_TRUE(Draw(&drawable, look, 0.5f, texture).Matches(EvenMix(whole, behind)));
        }
    }
}

// The bytes that the node saves, so that two nodes can be compared without drawing them.
std::string StoredForm(Node& node) {
    return ContentBytes([&](Serializer& out) { node.Save(out); });
}

TEST_P(TransparencyTest, aLookShowsOnEveryRoadAndInCopiesAndLeavesNoTrace) {
    const auto texture = MakeDarkStripes();
    const Picture behind = Draw(nullptr, Looks()[0], 1, texture);
    // True if the plain drawable covers the pixel in the middle row and the look has changed
    // nothing there. Where the drawable does not reach, it is false, so a sprite with hard edges
    // passes the check beyond its body.
    const auto isMissing = [&](const Picture& plain, const Picture& picture, int x) {
        constexpr int y = (kArea.top + kArea.bottom) / 2;
        return plain.At(x, y) != behind.At(x, y) && plain.At(x, y) == picture.At(x, y);
    };
    for (const Drawable& drawable : kDrawables) {
        const Picture plain = Draw(&drawable, Looks()[0], 1, texture);
        for (const Look& look : Looks()) {
            SCOPED_TRACE(std::string(drawable.name) + ", " + look.name);
            const Picture picture = Draw(&drawable, look, 1, texture);
            // Left out are the plain look, which changes nothing, and looks that need materials on
            // a road that has none.
            const bool isLeftOut = &look == &Looks()[0] || (look.needsMaterials && !GetParam().materials);
            if (drawable.takesEveryLook && !isLeftOut) {
                EXPECT_FALSE(isMissing(plain, picture, kArea.right - 1)) << "on the body";
                // Column 56 is the first one outside the area, where the soft edge alone has any
                // colour.
                EXPECT_FALSE(isMissing(plain, picture, kArea.right)) << "on the soft edge";
            }
            if (drawable.isStored) {
                EXPECT_TRUE(engine.DrawFrame(*Reloaded(*scene)).Matches(picture)) << "from a file";
                const auto twin = MakeRef<RenderableNode>();
                twin->CopyRenderable(*node);
                twin->CopyTransform(*node);
                // The qualified call takes the Clone of RenderableNode whatever the class of the
                // node, so both sides hold that part and no more.
                EXPECT_TRUE(StoredForm(*twin) == StoredForm(*node->RenderableNode::Clone())) << "in another drawable";
            }

            look.undo(*node);
            EXPECT_TRUE(engine.DrawFrame(*scene).Matches(plain)) << "without it";
            // The node has lost its own look by now, so what the timeline leaves behind would be
            // the only difference from the plain picture. The frame in between lets the look take
            // effect before it is undone.
            look.apply(*scene);
            engine.DrawFrame(*scene);
            look.undo(*scene);
            EXPECT_TRUE(engine.DrawFrame(*scene).Matches(plain)) << "without that of the timeline";
        }
    }
}

// The built-in program knows no shadows.
TEST(PhotosAndTheirShadows, keepTheirLooksInEveryOrderOfDrawing) {
    GraphicsEngine engine;
    const auto photo = MakePlainTexture(3, 3, colors::kGreen);
    for (const Road& road : {Road{"alone"}, Road{.name = "batched", .batching = true},
                             Road{.name = "front to back", .mode = DeviceDrawMode::FrontToBack}}) {
        // One engine serves all the roads, so both settings are made anew for each.
        engine.Device().EnableBatching(road.batching);
        engine.Device().SetDrawMode(road.mode);
        for (const auto add : {AddPlainSprite, AddFrame}) {
            SCOPED_TRACE(road.name);
            const Ref<Timeline> scene = MakeScene(64, 48);
            AddSprite(*scene, {0, 0, 20, 20}, photo);
            // Lies between the photo and the backdrop. It shares the texture of the photo but not
            // its material, so a batch must not draw the two alike.
            const Ref<RenderableNode> shadow = add(*scene, photo);
            shadow->MaterialInstance.SetMaterial(materials::kDropShadow);
            shadow->MaterialInstance.SetTexture(blocks::kDiffuseMap, photo);
            shadow->MaterialInstance.SetFragmentParameter(blocks::kDropShadowColor, Color{1, 0, 0, 0.5f});
            AddSprite(*scene, {0, 0, 64, 48}, 0x604020ff);

            const Picture picture = engine.DrawFrame(*scene);
            EXPECT_TRUE(picture.Shows(4, 4, colors::kGreen));
            // Half red over the backdrop: 0xff and 0x60 make 0xb0, and the 0x40 and 0x20 are
            // halved. The green of the photo has no part in the shadow.
            EXPECT_TRUE(picture.Shows(30, 30, 0xb02010ff));
        }
    }
}

}
}
