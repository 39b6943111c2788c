#pragma once

#include "core/containers/List.h"
#include "core/text/StringEncoded.h"
#include "scene/properties/PropertyBase.h"

namespace morvik::tilano {

// A named range of frames on a timeline.
struct Marker {
    String name;
    int32_t startFrame = 0;
    int32_t length = 0;  // in frames; 0 counts as 1

    // The last frame that belongs to it.
    int32_t EndFrame() const;

    void Emit(MemoryTracer* tracer) const;
};

// The markers of one timeline, in the order of the file.
class MarkerListProperty final : public PropertyBase {
public:
    const List<Marker>& Value() const { return m_markers; }
    List<Marker>& Reference() { return m_markers; }
    void Set(List<Marker> markers) { m_markers = std::move(markers); }

    // When the bytes end too early it is false, and keeps the markers that were whole.
    bool Load(Deserializer& in) override;
    bool Serialize(Serializer& out) override;
    bool Clone(const IPropertySerialize& source) override;
    void Emit(MemoryTracer* tracer) override;

private:
    List<Marker> m_markers;
};

}
