// What a steady frame of a skinned mesh and of particles costs: the update, the set-up and the draws.

#include "benchmarks/Allocations.h"
#include "benchmarks/Ratio.h"
#include "core/statistics/Statistics.h"
#include "drawables/particles/ParticleSystemInstance.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Meshes.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"

namespace morvik::tilano {
namespace {

constexpr RealFloat kFrameTime = 1.0f / 60;

// Two tracks are blended, both between keyframes.
Ref<Timeline> MakeSkinnedScene(uint32_t bones) {
    using Keyframe = List<SkeletalTypes::BoneTransformation>;
    const auto scene = test::MakeScene(64, 48);
    const auto mesh = test::MakeLimb(20, 10, 4, 0.5f);
    mesh->SetSkeleton(test::MakeChain(bones, 20));
    const auto limb = test::AddSkinned(*scene, mesh);
    limb->MaterialInstance.SetTexture(NameHash("Map2"), test::MakeQuadrants(8, 8));

    // All bones share one transformation within a keyframe. The animation ends on the keyframe
    // that it began with.
    const Keyframe left(bones, {test::Turn(-20)});
    const Keyframe right(bones, {test::Turn(20), {1, 2, 0}});
    const auto swing = test::MakeAnimation({left, right, left});
    // Different speeds let the two tracks drift apart, so that the blend does not mix two equal
    // poses. Going back and forth within the range keeps both moving for as long as the benchmark
    // plays.
    for (const RealFloat speed : {1.0f, 0.7f}) {
        test::AddTrack<AsyncAnimTrack>(*limb, swing)->PlayRange(0.05f, 0.3f, AnimationPlayMode::PingPong, speed);
    }
    return scene;
}

// The ring is full from the second frame on, and a sixtieth of it is born in each.
Ref<Timeline> MakeParticleScene(uint32_t particles, const Ref<ParticleSystem>& system) {
    const auto emitter = MakeRef<ParticleEmitter>();
    emitter->maxSpawnCount = particles;
    // With 500 particles, 500 are born in a second, or about 8 in a frame of a sixtieth. Each
    // lives for 3 seconds at least, so births alone would ask for 1,500 places and the limit of
    // 500 stays reached.
    emitter->spawnRate = RealDistribution::Constant(static_cast<RealFloat>(particles));
    emitter->lifetime = RealDistribution::MinMax(3, 4);
    emitter->velocity = Vector3Distribution::MinMax({5, 40, 0}, {60, 5, 0});
    emitter->alpha = RealDistribution::ConstantOverTime({{0, 1}, {1, 0}});
    emitter->scale = Vector3Distribution::MinMax({1, 1, 1}, {2, 2, 1});
    system->AddEmitter(emitter);

    const auto scene = test::MakeScene(64, 48);
    test::Add<ParticleSystemInstance>(*scene)->SetSystem(system);
    GraphicsDevice device;
    scene->UpdateSynchronous(device, 0);
    // A step of 1.1 seconds is worth 550 births at a rate of 500, more than the ring holds, and is
    // too short for any particle to die of age.
    scene->UpdateSynchronous(device, 1.1f);
    return scene;
}

// Plays one frame in the order that the device needs: update, BeginScene, DrawSetup, EndScene.
// Without draw it stops before EndScene, so the time covers the preparation of the draws but not
// their submission.
void Play(Timeline& scene, GraphicsDevice& device, bool draw = true) {
    Statistics::Instance().BeginFrame();
    scene.UpdateSynchronous(device, kFrameTime);
    device.BeginScene();
    device.DrawSetup(&scene);
    if (draw) {
        device.EndScene(false);
    }
}

void Run() {
    // Declared before the scenes, and so destroyed after them.
    test::GraphicsEngine engine;
    GraphicsDevice& device = engine.Device();

    const Ref<Timeline> fewBones = MakeSkinnedScene(60);
    const Ref<Timeline> manyBones = MakeSkinnedScene(600);
    bench::ReportAllocations("allocations in a steady frame of a skinned mesh, up to its draw call",
                             [&] { Play(*fewBones, device, false); });
    // Ten times the bones at a steady cost for each gives 10 at most, since the fixed part of a
    // frame pulls the ratio down. The goal of 12 leaves room for caches, and still catches work
    // that grows faster than the bones.
    bench::CompareWithYardstick(
        "a frame of 600 bones / of 60", 12, [&] { Play(*manyBones, device, false); },
        [&] { Play(*fewBones, device, false); });

    // The neutral system fills the batches, and leaves out only the calls into the driver.
    const Ref<Timeline> fewParticles = MakeParticleScene(500, MakeRef<ParticleSystem>());
    // Each scene gets a system of its own, because MakeParticleScene adds an emitter to the one it
    // is given. A shared system would end up with both emitters.
    const Ref<Timeline> manyParticles = MakeParticleScene(5'000, MakeRef<ParticleSystem>());
    bench::ReportAllocations("allocations in a steady frame of 5,000 particles, up to their draw calls",
                             [&] { Play(*manyParticles, device); });
    // Ten times the particles, with the same margin as for the bones. Here the frames go through
    // EndScene, so the filling of the batches is timed too.
    bench::CompareWithYardstick(
        "a frame of 5,000 particles / of 500", 12, [&] { Play(*manyParticles, device); },
        [&] { Play(*fewParticles, device); });
}

}
}

int main() {
    morvik::tilano::Run();
}
