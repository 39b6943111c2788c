#include "drawables/meshes/SyncAnimTrack.h"

namespace morvik::tilano {

SyncAnimTrack::SyncAnimTrack() {
    RegisterProperties();
}

SyncAnimTrack::SyncAnimTrack(const SyncAnimTrack& other) : AnimTrack(other) {
    RegisterProperties();
    m_properties.CopyValues(other.m_properties);
}

void SyncAnimTrack::RegisterProperties() {
    m_properties.Register("AnimationEnabled", &AnimationEnabled);
    m_properties.Register("AnimationPercentage", &AnimationPercentage);
}

void SyncAnimTrack::Update(RealFloat dt, RealFloat time) {
    m_properties.Update(dt, time);
    if (AnimationEnabled.Value() != IsSwitchedOn()) {
        SetActive(AnimationEnabled.Value());
    }
    AnimTrack::Update(dt, time);
}

bool SyncAnimTrack::Save(Serializer& out) {
    return AnimTrack::Save(out) && m_properties.Save(out);
}

bool SyncAnimTrack::Load(Deserializer& in) {
    AnimTrack::Load(in);
    return m_properties.Load(in);
}

void SyncAnimTrack::Emit(MemoryTracer* tracer) {
    AnimTrack::Emit(tracer);
    m_properties.Emit(tracer);
}

}
