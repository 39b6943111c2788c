#pragma once

#include "drawables/particles/ParticleSystem.h"
#include "scene/RenderableNode.h"

#include <vector>

namespace morvik::tilano {

// Runs a particle system: every update spawns, ages, moves and colours its particles, and asks for another frame.
// All instances of one system have the same particles. It is built by code: its type, its files and its clones are
// those of a plain renderable node.
class ParticleSystemInstance : public RenderableNode {
public:
    // The particles start anew.
    void SetSystem(const Ref<ParticleSystem>& system);

    // Makes room for the particles, of which there are then none. The first update does this.
    bool Initialize();
    // After that, the particles of one of the system's emitters.
    ParticleRing GetRing(size_t emitterIndex) { return m_system->GetEmitters()[emitterIndex]->GetRing(m_particleData); }

    uint32_t GetDrawPasses() const override { return DrawPass::Transparent; }
    void Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) override;
    void Emit(MemoryTracer* tracer) override;

protected:
    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    void InternalRender(GraphicsDevice& device) override;

private:
    void RenderEmitters(GraphicsDevice& device, const Matrix4& toClipSpace);
    void RenderEmitter(GraphicsDevice& device, size_t emitterIndex, const Matrix4& toClipSpace);

    Ref<ParticleSystem> m_system;
    std::vector<std::byte> m_particleData;      // a block for each emitter
    std::vector<MaterialProperty> m_materials;  // one for each emitter
};

}
