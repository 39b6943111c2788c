/*
 * Checks the random and time-dependent values that feed particles, then an emitter's whole cycle
 * of spawning, moving, fading and dying. The fixture sets up an emitter that tests may change
 * before Start, which puts it into a new system. Start returns a view of the live particles, so
 * what later steps do can be read through the same ring.
 */
#include "drawables/particles/ParticleSystemInstance.h"
#include "testing/engine/Stage.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

TEST(Distribution, picksAsThePosixGeneratorDoes) {
    EXPECT_EQ(RandomFromSeed(0), 206956554u);
    EXPECT_EQ(RandomFromSeed(1), 1792756325u);
    const Vector3 picked = Vector3Distribution::MinMax({0, 0, 1}, {2, 4, 1}).Evaluate(0, 2);
    // One random fraction, about 0.573, serves all three axes. Where minimum and maximum are
    // equal, as for z, it has no effect.
    const RealFloat part = 1231072447.0f / 2147483648.0f;
    EXPECT_EQ(picked, (Vector3{2 * part, 4 * part, 1}));
}

TEST(Distribution, interpolatesItsKeysAndHoldsTheEnds) {
    const auto fade = RealDistribution::ConstantOverTime({{0.25f, 8}, {0.5f, 4}, {0.75f, 6}});
    // At 0.375 the value is halfway from 8 to 4, at 0.625 halfway from 4 to 6.
    for (const auto& [age, value] : {std::pair{0.0f, 8}, {0.375f, 6}, {0.5f, 4}, {0.625f, 5}, {2, 6}}) {
        EXPECT_EQ(fade.Evaluate(age, 7), value) << age;
    }
    // Each key holds a time, a minimum and a maximum. At 0.5 these are 2 and 6, and the same seed
    // must then pick the same value as from a fixed range.
    EXPECT_EQ(RealDistribution::MinMaxOverTime({{0, 0, 2}, {1, 4, 10}}).Evaluate(0.5f, 7),
              RealDistribution::MinMax(2, 6).Evaluate(0, 7));
}

class ParticleTest : public ::testing::Test {
protected:
    ParticleTest() {
        emitter->spawnRate = RealDistribution::Constant(4);
        emitter->lifetime = RealDistribution::Constant(100);
        emitter->maxSpawnCount = 4;
    }

    ParticleRing Start() {
        const auto system = MakeRef<ParticleSystem>();
        system->AddEmitter(emitter);
        instance->SetSystem(system);
        Step(0);
        return instance->GetRing(0);
    }

    void Step(RealFloat seconds) { instance->Update(device, seconds); }

    GraphicsDevice device;
    Ref<ParticleEmitter> emitter = MakeRef<ParticleEmitter>();
    Ref<ParticleSystemInstance> instance = MakeRef<ParticleSystemInstance>();
};

TEST_F(ParticleTest, spawnsAtItsRateAndThenReplacesTheOldest) {
    const ParticleRing ring = Start();
    // One particle is due every 0.25 seconds, and one that is due just as a step ends counts in
    // the next. So 1, 3 and 5 have been spawned, and the fifth takes the place of the oldest,
    // which leaves those of seeds 1 to 4.
    for (const uint32_t alive : {1, 3, 4}) {
        Step(0.5f);
        EXPECT_EQ(ring.state.spawnCount, alive);
    }
    EXPECT_EQ(ring.seeds[ring.Slot(0)], RandomFromSeed(1));
    EXPECT_EQ(ring.seeds[ring.Slot(3)], RandomFromSeed(4));
}

TEST_F(ParticleTest, movesAndFadesWithAgeAndDies) {
    emitter->spawnRate = RealDistribution::Constant(0.25f);
    emitter->lifetime = RealDistribution::Constant(2);
    emitter->startPosition = Vector3Distribution::Constant({1, 0, 0});
    emitter->velocity = Vector3Distribution::Constant({2, 0, 0});
    emitter->additionalVelocity = Vector3Distribution::Constant({0, 6, 0});
    emitter->alpha = RealDistribution::ConstantOverTime({{0, 1}, {1, 0}});
    const ParticleRing ring = Start();
    // At this rate the first particle is due after 4 seconds, so the next step makes it 0.5 old: x
    // is 1 + 2 * 0.5, y is 6 * 0.5, and a quarter of its life has taken a quarter of its alpha.
    Step(4);
    Step(0.5f);
    ASSERT_EQ(ring.state.spawnCount, 1u);
    EXPECT_EQ(ring.positions[ring.Slot(0)], (Vector3{2, 3, 0}));
    EXPECT_EQ(ring.colors[ring.Slot(0)], (Vector4{1, 1, 1, 0.75f}));

    Step(1.5f);
    EXPECT_EQ(ring.state.spawnCount, 0u);
}

TEST_F(ParticleTest, aRateOrCapacityWithoutSenseSpawnsNothing) {
    // A rate of 1e30 is finite, but the number of particles due would fit no integer, so it has to
    // be refused like the others and not cut down to the capacity.
    for (const auto& [rate, capacity] : {std::pair{-1.0f, 4}, {INFINITY, 4}, {NAN, 4}, {1e30f, 4}, {0, 4}, {4, 0}}) {
        emitter->spawnRate = RealDistribution::Constant(rate);
        emitter->maxSpawnCount = capacity;
        const ParticleRing ring = Start();
        Step(1);
        EXPECT_EQ(ring.state.spawnCount, 0u) << rate;
    }
}

}
}
