#pragma once

#include "core/math/Matrix4.h"
#include "drawables/particles/ParticleEmitter.h"

namespace morvik::tilano {

class GraphicsDevice;
class Material;

// Emitters that run together, in any number of instances. Made by the class name "ParticleSystem", so that it is the
// back end's subclass, which draws. Render thread, or under the host lock.
class ParticleSystem : public Referenced {
public:
    // An emitter belongs to one system.
    void AddEmitter(const Ref<ParticleEmitter>& emitter);
    const List<Ref<ParticleEmitter>>& GetEmitters() const { return m_emitters; }
    // The bytes that an instance needs for the particles of all emitters.
    size_t GetInstanceDataSize() const { return m_instanceDataSize; }

    // Draws that many of the ring's particles in one call, from the one that has `older` ones before it.
    void RenderBatch(GraphicsDevice& device, size_t emitterIndex, MaterialProperty& material, const ParticleRing& ring,
                     size_t older, size_t count);

    // ---- What all systems share, for as long as there is a device

    static bool StaticInit(GraphicsDevice& device);
    static void StaticShutdown();
    // Null and 0 without a device.
    static const Ref<Material>& GetSpriteMaterial();
    static uint32_t GetParticlesPerDraw();

protected:
    // The draw call, for particles whose matrices and colours are in the material.
    virtual void RenderInstance(GraphicsDevice& /*device*/, MaterialProperty& /*material*/, size_t /*count*/) {}

private:
    List<Ref<ParticleEmitter>> m_emitters;
    size_t m_instanceDataSize = 0;
};

}
