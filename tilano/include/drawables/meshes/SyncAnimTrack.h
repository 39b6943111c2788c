#pragma once

#include "drawables/meshes/AnimTrack.h"
#include "scene/properties/AnimatedProperty.h"

namespace morvik::tilano {

// A track that follows the timeline of its mesh instance, through two animated properties.
class SyncAnimTrack final : public AnimTrack {
public:
    SyncAnimTrack();
    SyncAnimTrack(const SyncAnimTrack& other);

    BaseAnimatedProperty<bool> AnimationEnabled{false};
    RealAnimatedProperty AnimationPercentage{0};

    void Update(RealFloat dt, RealFloat time) override;
    RealFloat GetPlaybackPercentage() const override { return AnimationPercentage.Value(); }

    bool Save(Serializer& out) override;
    // A track whose animation is missing loads without one.
    bool Load(Deserializer& in) override;
    void Emit(MemoryTracer* tracer) override;

private:
    void RegisterProperties();

    PropertyList m_properties;
};

}
