/*
 * Draws a particle system over a black backdrop and checks single pixels, whole pictures and the
 * count of draw calls. A test changes the shared emitter first and then calls Run, which builds a
 * new system and scene around it and lets time pass in steps of a second. The scene outlives Run,
 * so that a test can draw it again.
 */
#include "drawables/particles/ParticleSystemInstance.h"
#include "graphics/GraphicsStatistics.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"

namespace morvik::tilano {
namespace {

using namespace test;
using namespace test::colors;

class ParticleSystemGL2Test : public ::testing::Test {
protected:
    // One particle a second, born at (0, 24), that moves 16 pixels a second to the right.
    ParticleSystemGL2Test() {
        emitter->spawnRate = RealDistribution::Constant(1);
        emitter->lifetime = RealDistribution::Constant(4);
        emitter->maxSpawnCount = 3;
        emitter->startPosition = Vector3Distribution::Constant({0, 24, 0});
        emitter->velocity = Vector3Distribution::Constant({16, 0, 0});
        emitter->scale = Vector3Distribution::Constant({12, 12, 1});
        emitter->alpha = RealDistribution::Constant(1);
    }

    // Of a new instance, after that many whole seconds.
    Picture Run(int seconds) {
        const auto system = ClassFactory::Instance().Create<ParticleSystem>(NameHash("ParticleSystem"));
        system->AddEmitter(emitter);
        scene = MakeScene(64, 48);
        Add<ParticleSystemInstance>(*scene)->SetSystem(system);
        // Added last, it lies behind the particles: of two siblings the one added earlier is in
        // front.
        AddSprite(*scene, {0, 0, 64, 48}, kBlack);
        engine.DrawFrame(*scene);
        for (int second = 0; second < seconds; ++second) {
            engine.DrawFrame(*scene, 1);
        }
        return engine.Read();
    }

    GraphicsEngine engine;
    Ref<ParticleEmitter> emitter = MakeRef<ParticleEmitter>();
    Ref<Timeline> scene;
};

TEST_F(ParticleSystemGL2Test, eachParticleHasTheColourAndSizeOfItsAgeAroundTheRing) {
    // Times are parts of the lifetime of 4 seconds. At 16 pixels a second the particle at x = 16
    // is 1 second old, a quarter of its life: red and 4 pixels wide. The one at x = 48 is blue and
    // 12 wide, so it alone reaches 4 pixels below the centre.
    emitter->color = Vector3Distribution::ConstantOverTime({{0.25f, {1, 0, 0}}, {0.75f, {0, 0, 1}}});
    emitter->scale = Vector3Distribution::ConstantOverTime({{0, {0, 0, 1}}, {1, {16, 16, 1}}});
    for (const DeviceDrawMode mode : {DeviceDrawMode::BackToFront, DeviceDrawMode::FrontToBack}) {
        engine.Device().SetDrawMode(mode);
        const Picture picture = Run(6);
        EXPECT_TRUE(picture.Shows(16, 24, kRed));
        EXPECT_TRUE(picture.Shows(32, 24, 0x800080ff));
        EXPECT_TRUE(picture.Shows(48, 28, kBlue));
        EXPECT_TRUE(picture.Shows(16, 28, kBlack));
    }
}

TEST_F(ParticleSystemGL2Test, aTextureStandsUprightAndIsTintedByTheCommonColour) {
    emitter->textureMode = 1;
    emitter->texture = MakeQuadrants(12, 12);
    emitter->alpha = RealDistribution::Constant(0.5f);
    // The particle that is 1 second old covers x 10 to 22 and y 18 to 30. The points below lie in
    // three of its quadrants, at half strength over black.
    const Picture picture = Run(2);
    EXPECT_TRUE(picture.Shows(13, 21, 0x800000ff));
    EXPECT_TRUE(picture.Shows(19, 21, 0x008000ff));
    EXPECT_TRUE(picture.Shows(13, 27, 0x000080ff));
}

TEST_F(ParticleSystemGL2Test, aCrowdIsDrawnInBatchesAndAlikeOnTheNextDevice) {
    const uint32_t perDraw = ParticleSystem::GetParticlesPerDraw();
    emitter->maxSpawnCount = 2 * perDraw + 1;
    // More are born in a second than the limit of 2 * perDraw + 1 lets in, so one second fills it.
    // That many take three draws, the last for a single particle.
    emitter->spawnRate = RealDistribution::Constant(static_cast<RealFloat>(3 * perDraw));
    emitter->startPosition = Vector3Distribution::MinMax({0, 0, 0}, {64, 0, 0});
    emitter->velocity = Vector3Distribution::MinMax({0, 4, 0}, {-20, 44, 0});
    emitter->color = Vector3Distribution::MinMax({1, 0, 0}, {0, 1, 1});
    emitter->scale = Vector3Distribution::Constant({3, 3, 1});
    const Picture first = Run(1);
    EXPECT_NE(first.At(22, 24), kBlack);
    // A new instance has to repeat the random spread of the first one exactly.
    EXPECT_TRUE(Run(1).Matches(first, 0));

    engine.RestartDevice();
    const int before = stats::Graphics_DrawCalls.GetCurrentValue();
    EXPECT_TRUE(engine.DrawFrame(*scene).Matches(first, 0));
    EXPECT_EQ(stats::Graphics_DrawCalls.GetCurrentValue() - before, 3 + 1) << "and one for the backdrop";
}

}
}
