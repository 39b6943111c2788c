/*
 * Keeps properties under the hash of their names and saves, loads, copies and updates them
 * together. A second list holds those that want updates; Property::EnableUpdate and DisableUpdate
 * fill and empty it. Leaving that list only blanks a slot, and Update drops blank slots as it
 * passes, so properties may come and go while it runs. Both containers hold plain pointers, so a
 * property has to outlive its entries.
 */
#include "scene/properties/PropertyList.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"

#include <algorithm>

namespace morvik::tilano {

bool PropertyList::Register(Tag id, IPropertySerialize* property) {
    return property && m_properties.SetAt(id.Hash(), property) >= 0;
}

bool PropertyList::Register(Tag id, Property* property) {
    if (property) {
        // A property that is already animated enters the update list here.
        property->SetUpdateList(this);
    }
    // The cast picks the other overload; without it this one would call itself endlessly.
    return Register(id, static_cast<IPropertySerialize*>(property));
}

void PropertyList::Clear() {
    m_properties.RemoveAll();
    m_updateList.clear();
}

IPropertySerialize* PropertyList::GetProperty(Tag id) const {
    return m_properties[id.Hash()];
}

uint32_t PropertyList::GetPropertyId(const IPropertySerialize* property) const {
    for (const auto& [id, registered] : m_properties) {
        if (registered == property) {
            return id;
        }
    }
    return 0;
}

bool PropertyList::Save(Serializer& out) const {
    return std::ranges::all_of(m_properties, [&](const auto& entry) {
        return out.WriteElement("Property",
                                [&] { return out.Write("Name", entry.key) && entry.value->Serialize(out); });
    });
}

// Elements with a missing or unknown name are passed over, and a property that fails to load does
// not stop the rest.
bool PropertyList::Load(Deserializer& in) {
    return in.ForEachNode("Property", [&] {
        uint32_t id = 0;
        if (IPropertySerialize* property = in.Read("Name", id) ? GetProperty(id) : nullptr) {
            property->Load(in);
        }
    });
}

bool PropertyList::LoadProperty(Deserializer& in, Tag id, IPropertySerialize* property) {
    bool loaded = false;
    in.ForEachNode("Property", [&] {
        uint32_t name = 0;
        const bool found = in.Read("Name", name) && name == id.Hash();
        loaded = found && property && property->Load(in);
        // Ends the walk at the match, so that a later element cannot reset the result.
        return !found;
    });
    return loaded;
}

// Properties whose id the source lacks keep their values.
void PropertyList::CopyValues(const PropertyList& source) {
    for (const auto& [id, original] : source.m_properties) {
        if (IPropertySerialize* property = GetProperty(id)) {
            property->Clone(*original);
        }
    }
}

void PropertyList::RemoveStoredControllers() {
    for (const auto& entry : m_properties) {
        if (auto* property = dynamic_cast<Property*>(entry.value)) {
            property->RemoveStoredControllers();
        }
    }
}

void PropertyList::Update(RealFloat dt, RealFloat frame) {
    for (size_t index = 0; index < m_updateList.size();) {  // by index: an update may add to the list
        if (Property* property = m_updateList[index]) {
            property->Update(dt, frame);
        }
        // The slot is blank if the property left during its update. With A, B and C in the list
        // and A finished, erasing moves B to index 0, so the index must not advance.
        if (m_updateList[index]) {
            ++index;
        } else {
            m_updateList.erase(index);
        }
    }
}

// A property with several controllers must still be updated once per pass.
void PropertyList::AddToUpdateList(Property* property) {
    if (!m_updateList.Contains(property)) {
        m_updateList.push_back(property);
    }
}

// Erasing here would shift the entries under an Update that is running.
void PropertyList::RemoveFromUpdateList(Property* property) {
    std::ranges::replace(m_updateList, property, nullptr);
}

void PropertyList::Emit(MemoryTracer* tracer) {
    tracer->EmitAllocation(m_properties.size() * sizeof(*m_properties.begin()));
    tracer->EmitListAllocation(m_updateList);
    for (const auto& entry : m_properties) {
        if (auto* property = dynamic_cast<ITraceable*>(entry.value)) {
            property->Emit(tracer);
        }
    }
}

}
