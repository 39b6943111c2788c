#pragma once

#include "scene/lights/Light.h"

namespace morvik::tilano {

class Framebuffer;
class Texture;
class Timeline;

// A light that shines along its own z axis. A back end's subclass renders its shadows.
class ParallelLight : public Light {
    MORVIK_NODE(ParallelLight, Light)

public:
    ParallelLight();
    ~ParallelLight() override;

    PrimitiveProperty<bool> CastsShadows{false};
    RealAnimatedProperty ShadowDarkness{1};  // the part of a colour that is left in shadow: 0 is black

    // The unit vector that a light with this matrix shines along.
    static Vector3 GetLightDirection(const Matrix4& world);

    // The device calls it once a frame, with the light's parent if that is a timeline.
    virtual void PrepareShadowMap(GraphicsDevice& /*device*/, Timeline* /*timeline*/) {}
    // Null until one has been prepared.
    virtual Ref<Texture> GetShadowMap(GraphicsDevice& device);
    // From the clip space that the device draws to now, to a place and depth in the shadow map.
    Matrix4 GetShadowMapTransform(const GraphicsDevice& device) const;

    void Emit(MemoryTracer* tracer) override;

protected:
    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;

    Ref<Framebuffer> m_shadowMap;
    Matrix4 m_worldToShadowMap;
};

}
