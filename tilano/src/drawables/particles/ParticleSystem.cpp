/*
 * Keeps the material and scratch arrays that particle systems share, and draws batches of
 * particles with them. StaticInit must succeed before particles can be drawn, and StaticShutdown
 * lets go of it all. RenderBatch fills the scratch arrays from a ring, lends them to the material
 * for one draw and takes them back, so batches must be drawn one at a time.
 */
#include "drawables/particles/ParticleSystem.h"

#include "drawables/particles/ParticleMaterial.h"

#include "graphics/GraphicsDevice.h"
#include "material/MaterialProperty.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {

namespace {

// Scratch for one of the material's arrays.
template <class T>
struct UniformArray {
    void Lend(MaterialProperty& material, BlockName block, size_t count) {
        view.Assign(elements.data(), count * sizeof(T));
        material.SetArrayParameter<T>(block, view);
    }
    // A view that nobody else holds can be pointed anew without the heap.
    void TakeBack(MaterialProperty& material, BlockName block) { material.SetArrayParameter<T>(block, {}); }

    List<T> elements;
    Binary view;
};

struct Shared {
    uint32_t particlesPerDraw = 0;
    Ref<Material> spriteMaterial;
    UniformArray<Matrix4> transforms;
    UniformArray<Vector4> colors;
};

Shared& GetShared() {
    // Never deleted, so no destructor runs at exit; StaticShutdown is what releases the contents.
    static Shared& shared = *new Shared;
    return shared;
}

uint32_t ParticlesPerDrawOn(const GraphicsDevice& device) {
    constexpr int kVectorsPerParticle = 5;  // a matrix and a colour
    constexpr int kOtherVectors = 5;
    constexpr int kMostQuads = 16384;  // whose corners 16-bit indices reach
    // A uniform count of 256 gives (256 - 5) / 5 = 50. A count below 10 gives 0, which StaticInit
    // takes as a failure.
    return std::clamp((device.GetUniformCount() - kOtherVectors) / kVectorsPerParticle, 0, kMostQuads);
}

// Here older counts from the oldest live particle, and ring.Slot turns it into a place in the
// arrays. The count must not exceed the particles per draw, which is the size of the scratch
// arrays.
void PopulateDrawData(const ParticleEmitter& emitter, const ParticleRing& ring, size_t older, size_t count) {
    Shared& shared = GetShared();
    const Vector3 commonScale = emitter.scale.Evaluate(0, 0);
    for (size_t index = 0; index < count; ++index) {
        const size_t slot = ring.Slot(older + index);
        Matrix4& transform = shared.transforms.elements[index];
        transform = Matrix4::Scale(ring.scales.empty() ? commonScale : ring.scales[slot]);
        // Set after the scale, so that the position is not scaled with it.
        transform.SetTranslation(ring.positions[slot]);
        if (!ring.colors.empty()) {
            shared.colors.elements[index] = ring.colors[slot];
        }
    }
}

}

void ParticleSystem::AddEmitter(const Ref<ParticleEmitter>& emitter) {
    // Blocks follow one another: sizes of 400 and 300 give bases 0 and 400. The emitter itself
    // keeps its base, so it should belong to one system only.
    emitter->CalcInstanceDataSize(m_instanceDataSize);
    m_instanceDataSize += emitter->GetInstanceDataSize();
    m_emitters.push_back(emitter);
}

void ParticleSystem::RenderBatch(GraphicsDevice& device, size_t emitterIndex, MaterialProperty& material,
                                 const ParticleRing& ring, size_t older, size_t count) {
    Shared& shared = GetShared();
    PopulateDrawData(*m_emitters[emitterIndex], ring, older, count);
    shared.transforms.Lend(material, particles::kTransforms, count);
    // When the colour is constant these are leftovers, which the material's global colour switch
    // keeps out.
    shared.colors.Lend(material, particles::kColors, count);
    RenderInstance(device, material, count);
    shared.transforms.TakeBack(material, particles::kTransforms);
    shared.colors.TakeBack(material, particles::kColors);
}

bool ParticleSystem::StaticInit(GraphicsDevice& device) {
    const uint32_t count = ParticlesPerDrawOn(device);
    if (count == 0) {
        Debug::Trace(TraceLevel::Error, "Can't initialize particle system.\n");
        return false;
    }
    Shared& shared = GetShared();
    shared.spriteMaterial = particles::CreateMaterial(count);
    if (!shared.spriteMaterial || !shared.transforms.elements.resize(count) || !shared.colors.elements.resize(count)) {
        return false;
    }
    // Set last, since RenderEmitters takes 0 to mean that there is nothing to draw with.
    shared.particlesPerDraw = count;
    return true;
}

void ParticleSystem::StaticShutdown() {
    GetShared() = {};
}

const Ref<Material>& ParticleSystem::GetSpriteMaterial() {
    return GetShared().spriteMaterial;
}

uint32_t ParticleSystem::GetParticlesPerDraw() {
    return GetShared().particlesPerDraw;
}

}
