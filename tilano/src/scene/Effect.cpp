/*
 * Runs an effect's life around its properties: the first Update fetches the device resource
 * through Init, and Save and Load pass the properties through the serializer.
 */
#include "scene/Effect.h"

#include "content/Serializer.h"
#include "graphics/GraphicsDevice.h"

namespace morvik::tilano {

Ref<Effect> Effect::Clone() const {
    return MakeRef<Effect>();
}

bool Effect::Init(GraphicsDevice& device) {
    InternalInit(device.GetEffectResource(GetResourceType()));
    m_initialized = true;
    return true;
}

void Effect::Update(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous) {
    if (!m_initialized) {
        Init(device);
    }
    // Properties advance first, so that InternalUpdate works with this frame's values.
    m_properties.Update(dt, frame);
    InternalUpdate(device, dt, frame, synchronous);
}

bool Effect::Save(Serializer& out) {
    return out.WriteElement("Effect", GetType(), [&] { return m_properties.Save(out); });
}

bool Effect::Load(Deserializer& in) {
    // InternalLoad runs only once the properties have loaded.
    return m_properties.Load(in) && InternalLoad();
}

void Effect::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"Effect");
    tracer->EmitAllocation(GetTypeSize(), MemoryType::Graphics);
    m_properties.Emit(tracer);
}

}
