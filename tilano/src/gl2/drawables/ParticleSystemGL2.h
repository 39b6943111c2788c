#pragma once

#include "drawables/particles/ParticleSystem.h"

namespace morvik::tilano {

class GraphicsDeviceGL2;

// The particle system that draws with GLES2, from buffers of quads that all systems share. Render thread.
class ParticleSystemGL2 : public ParticleSystem {
public:
    // The buffers last as long as the device.
    static bool StaticInit(GraphicsDeviceGL2& device);
    static void StaticShudown();

protected:
    void RenderInstance(GraphicsDevice& device, MaterialProperty& material, size_t count) override;
};

}
