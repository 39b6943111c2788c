#pragma once

#include "core/memory/Referenced.h"
#include "scene/properties/PrimitiveProperty.h"
#include "scene/properties/PropertyList.h"

namespace morvik::tilano {

// Something that a library holds: an object that is stored as its properties, the first of which is its key.
//
//     class Skeleton : public Asset<> {
//         Skeleton() : Asset("Skeleton") { m_properties.Register("Bones", &Bones); }
template <typename K = uint32_t>
class Asset : public Referenced, public ITraceable {
public:
    Asset(const Asset&) = delete;
    Asset& operator=(const Asset&) = delete;

    // Must not change while the asset is in a library.
    PrimitiveProperty<K> ID;

    const K& GetID() const { return ID.Value(); }

    // The class that files name: never one of a back end.
    uint32_t GetSerializeType() const { return m_className.Hash(); }

    // Writes an element "Type"; reads the current element, also a second time.
    virtual bool Save(Serializer& out) {
        return out.WriteElement("Type", GetSerializeType(),
                                [&] { return m_properties.Save(out) && InternalSave(out); });
    }
    virtual bool Load(Deserializer& in) { return m_properties.Load(in) && InternalLoad(in); }

    void Emit(MemoryTracer* tracer) override { m_properties.Emit(tracer); }

protected:
    explicit Asset(Tag className) : m_className(className) { m_properties.Register("ID", &ID); }

    // For what is stored after the properties.
    virtual bool InternalSave(Serializer&) { return true; }
    virtual bool InternalLoad(Deserializer&) { return true; }

    PropertyList m_properties;

private:
    const Tag m_className;
};

}
