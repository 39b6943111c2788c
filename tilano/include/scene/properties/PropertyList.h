#pragma once

#include "content/ContentFormat.h"
#include "core/containers/List.h"
#include "core/containers/Map.h"
#include "scene/properties/Property.h"

namespace morvik::tilano {

// The named properties of one object: what it saves, loads, copies and animates.
// They are members of that object, which registers them as it is constructed:
//
//     m_properties.Register("Intensity", &Intensity);
class PropertyList final : public IPropertyUpdateList, public ITraceable {
public:
    PropertyList() = default;
    PropertyList(const PropertyList&) = delete;
    PropertyList& operator=(const PropertyList&) = delete;

    // A second property under one id takes the place of the first. False for null.
    bool Register(Tag id, IPropertySerialize* property);
    // The same for a property that Update is to advance.
    bool Register(Tag id, Property* property);

    void Clear();

    // Null and 0 for what is not registered.
    IPropertySerialize* GetProperty(Tag id) const;
    uint32_t GetPropertyId(const IPropertySerialize* property) const;

    // One "Property" element each, in the order of registration.
    bool Save(Serializer& out) const;
    // What the file lacks, or holds in a broken form, keeps its value; what is not registered is skipped.
    bool Load(Deserializer& in);
    // Loads a single property from the current element's list. False when that has none with the id.
    static bool LoadProperty(Deserializer& in, Tag id, IPropertySerialize* property);

    // Clones every property that both lists have, in the order in which they would load.
    void CopyValues(const PropertyList& source);
    void RemoveStoredControllers();

    void Update(RealFloat dt, RealFloat frame);

    // Both may be called during Update.
    void AddToUpdateList(Property* property) override;
    void RemoveFromUpdateList(Property* property) override;

    void Emit(MemoryTracer* tracer) override;

private:
    Map<uint32_t, IPropertySerialize*> m_properties;
    List<Property*> m_updateList;  // null where one has left since the last Update
};

}
