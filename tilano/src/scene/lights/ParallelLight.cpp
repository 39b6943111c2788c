/*
 * Gives a light with one direction for the whole scene, and announces it to the device at each
 * full update.
 */
#include "scene/lights/ParallelLight.h"

#include "graphics/Framebuffer.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/Texture.h"

namespace morvik::tilano {

ParallelLight::ParallelLight() {
    m_properties.Register("CastsShadows", &CastsShadows);
    m_properties.Register("ShadowDarkness", &ShadowDarkness);
}

ParallelLight::~ParallelLight() = default;

Vector3 ParallelLight::GetLightDirection(const Matrix4& world) {
    // Subtracting the transformed origin removes the translation, so only the way the light's z
    // axis points remains.
    Vector3 direction = world * Vector3{0, 0, 1} - world * Vector3{0, 0, 0};
    direction.Normalize();
    return direction;
}

Ref<Texture> ParallelLight::GetShadowMap(GraphicsDevice& /*device*/) {
    return nullptr;
}

Matrix4 ParallelLight::GetShadowMapTransform(const GraphicsDevice& device) const {
    // Goes back from projection to view and on to world, then into the shadow map.
    return InverseOf(device.GetProjectionMatrix()) * InverseOf(device.GetViewMatrix()) * m_worldToShadowMap;
}

void ParallelLight::InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    Light::InternalUpdate(device, dt, time, synchronous);
    device.AddPendingShadowMapLight(this);
}

void ParallelLight::Emit(MemoryTracer* tracer) {
    Light::Emit(tracer);
    tracer->EmitObject(m_shadowMap);
}

}
