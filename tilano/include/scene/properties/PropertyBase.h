#pragma once

#include "core/diagnostics/MemoryTracer.h"

namespace morvik::tilano {

class Deserializer;
class Serializer;

// Anything that a PropertyList can save, load and copy.
class IPropertySerialize {
public:
    virtual ~IPropertySerialize() = default;

    // Both work inside the property's own "Property" element.
    virtual bool Load(Deserializer& in) = 0;
    virtual bool Serialize(Serializer& out) = 0;

    // Takes over all that `source` would save. False when that is a property of another kind.
    virtual bool Clone(const IPropertySerialize& source) = 0;
};

// The base of all properties. Like its owner, a property is used on the render thread or under the host lock.
class PropertyBase : public IPropertySerialize, public ITraceable {
public:
    bool Load(Deserializer&) override { return true; }
    bool Serialize(Serializer&) override { return true; }
    void Emit(MemoryTracer*) override {}
};

}
