/*
 * Runs and draws the particles of one system in the scene. Each emitter has a ring in
 * m_particleData, where the live particles lie in order of birth from activeOffset on. An update
 * spawns, ages, then moves and colours them, and a draw reads the same rings in batches. The
 * colouring must come last, as it needs the new ages and gives new particles their first colour.
 */
#include "drawables/particles/ParticleSystemInstance.h"

#include "drawables/particles/ParticleMaterial.h"

#include "graphics/GraphicsDevice.h"
#include "scene/Dirty.h"

#include <algorithm>

namespace morvik::tilano {

namespace {

// With 8 slots and the start at 6, dropping 3 moves the start round to 1. The count must not
// exceed spawnCount, which is unsigned and would wrap.
void DropOldest(const ParticleRing& ring, uint32_t count) {
    ring.state.activeOffset = static_cast<uint32_t>(ring.Slot(count));
    ring.state.spawnCount -= count;
}

// Its colour and scale come with those of all others, later in the same update.
void Spawn(const ParticleEmitter& emitter, const ParticleRing& ring) {
    // A full ring gives up its oldest particle for the new one. That takes at least one slot, and
    // InternalUpdate skips emitters without any.
    if (ring.state.spawnCount == ring.seeds.size()) {
        DropOldest(ring, 1);
    }
    const size_t slot = ring.Slot(ring.state.spawnCount++);
    const uint32_t seed = RandomFromSeed(ring.state.activeSeed++);
    ring.seeds[slot] = seed;
    // Age runs from 0 to 1 whatever the lifetime: a lifetime of 2 gives a rate of 0.5.
    ring.lifetimes[slot] = {.age = 0, .ageRate = 1 / emitter.lifetime.Evaluate(0, seed)};
    ring.positions[slot] = emitter.startPosition.Evaluate(0, seed);
}

void UpdateSpawner(const ParticleEmitter& emitter, const ParticleRing& ring, RealFloat dt) {
    RealFloat& time = ring.state.spawnTime;
    time += dt;
    // Time left over is carried on: from 0, at a rate of 10, a dt of 0.25 spawns two particles and
    // leaves 0.05. A rate of 0 makes the interval infinite, and nothing spawns.
    const RealFloat interval = 1 / emitter.spawnRate.Evaluate(0, ring.state.activeSeed);
    while (time > interval && time - interval < time) {  // an interval that spends no time would never end this
        time -= interval;
        Spawn(emitter, ring);
    }
}

// Particles leave in the order of their birth, so a dead one stays while an older one lives.
void UpdateLifetime(const ParticleRing& ring, RealFloat dt) {
    uint32_t dead = 0;
    for (uint32_t older = 0; older < ring.state.spawnCount; ++older) {
        ParticleRing::Lifetime& life = ring.lifetimes[ring.Slot(older)];
        life.age += dt * life.ageRate;
        // Counts an unbroken run from the oldest: ages of 1.1, 0.4 and 1.2 give one dead. The
        // negated test also catches an age that is NaN.
        if (dead == older && !(life.age < 1)) {
            ++dead;
        }
    }
    // Only after the loop, since Slot counts from the offset that this moves.
    DropOldest(ring, dead);
}

void UpdateAppearance(const ParticleEmitter& emitter, const ParticleRing& ring, RealFloat dt) {
    for (uint32_t older = 0; older < ring.state.spawnCount; ++older) {
        const size_t slot = ring.Slot(older);
        const RealFloat age = ring.lifetimes[slot].age;
        const uint32_t seed = ring.seeds[slot];
        ring.positions[slot] += emitter.additionalVelocity.Evaluate(age, seed) * dt;
        ring.positions[slot] += emitter.velocity.Evaluate(age, seed) * dt;
        if (!ring.colors.empty()) {
            ring.colors[slot] = emitter.EvaluateColor(age, seed);
        }
        if (!ring.scales.empty()) {
            ring.scales[slot] = emitter.scale.Evaluate(age, seed);
        }
    }
}

// Within clip space: gives every point the depth that orders the draw among the others.
Matrix4 FlattenTo(RealFloat depth) {
    Matrix4 flatten = Matrix4::Scale({1, 1, 0});
    // Depths 0, 0.5 and 1 become -1, 0 and 1. A translation is multiplied by w, so the result
    // survives the perspective divide.
    flatten.SetTranslation({0, 0, 2 * depth - 1});
    return flatten;
}

}

void ParticleSystemInstance::SetSystem(const Ref<ParticleSystem>& system) {
    m_system = system;
    // Empty data no longer matches the size of a system with emitters, so the next update calls
    // Initialize. Until then there are no materials, and nothing is drawn.
    m_particleData.clear();
    m_materials.clear();
}

bool ParticleSystemInstance::Initialize() {
    if (m_system) {
        // Zero bytes make an empty ring, with no particles and no time saved up.
        m_particleData.assign(m_system->GetInstanceDataSize(), std::byte{});
        m_materials = std::vector<MaterialProperty>(m_system->GetEmitters().size());
    }
    return true;
}

void ParticleSystemInstance::InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    RenderableNode::InternalUpdate(device, dt, time, synchronous);
    if (!m_system) {
        return;
    }
    // Also true when the system has gained an emitter since, and then the particles of all its
    // emitters start afresh.
    if (m_particleData.size() != m_system->GetInstanceDataSize()) {
        Initialize();
    }
    for (const Ref<ParticleEmitter>& emitter : m_system->GetEmitters()) {
        if (const ParticleRing ring = emitter->GetRing(m_particleData); !ring.seeds.empty()) {
            UpdateSpawner(*emitter, ring, dt);
            UpdateLifetime(ring, dt);
            UpdateAppearance(*emitter, ring, dt);
        }
    }
    Dirty::SetDirty();
}

void ParticleSystemInstance::Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) {
    RenderableNode::Draw(device, params, pass);
    const bool ordered = params.depth != DrawParams::kNoDepth;
    RenderEmitters(device, ordered ? params.modelViewProjection * FlattenTo(params.depth) : params.modelViewProjection);
}

void ParticleSystemInstance::InternalRender(GraphicsDevice& device) {
    RenderEmitters(device, GetWorldMatrix() * device.GetViewMatrix() * device.GetProjectionMatrix());
}

void ParticleSystemInstance::RenderEmitters(GraphicsDevice& device, const Matrix4& toClipSpace) {
    if (ParticleSystem::GetParticlesPerDraw() == 0) {
        return;
    }
    // Draws still waiting in a batch go out first, so that they keep their place before the
    // particles.
    device.FlushBatchedDraws();
    // Goes by materials, not emitters, so an emitter added since the last Initialize is passed
    // over while it has no data.
    for (size_t emitterIndex = 0; emitterIndex < m_materials.size(); ++emitterIndex) {
        RenderEmitter(device, emitterIndex, toClipSpace);
    }
}

void ParticleSystemInstance::RenderEmitter(GraphicsDevice& device, size_t emitterIndex, const Matrix4& toClipSpace) {
    MaterialProperty& material = m_materials[emitterIndex];
    if (material.GetMaterial() != ParticleSystem::GetSpriteMaterial().get()) {  // the first draw on this device
        m_system->GetEmitters()[emitterIndex]->InitializeMaterialInstance(material);
    }
    material.SetVertexParameter(particles::kLocalToView, toClipSpace);
    material.SetFragmentParameter(blocks::kOpacity, GetOpacity());

    const ParticleRing ring = GetRing(emitterIndex);
    const size_t perDraw = ParticleSystem::GetParticlesPerDraw();
    // Oldest first: 120 particles at 50 a draw go out as 50, 50 and 20.
    for (size_t drawn = 0; drawn < ring.state.spawnCount; drawn += perDraw) {
        const size_t count = std::min(perDraw, ring.state.spawnCount - drawn);
        m_system->RenderBatch(device, emitterIndex, material, ring, drawn, count);
    }
}

void ParticleSystemInstance::Emit(MemoryTracer* tracer) {
    RenderableNode::Emit(tracer);
    tracer->EmitTag(u"ParticleSystemInstance");
}

}
