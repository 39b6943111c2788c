#pragma once

#include "core/containers/List.h"
#include "scene/NodeUserdata.h"

namespace morvik::tilano {

// A set of property ids.
class PropertyCollection {
public:
    virtual ~PropertyCollection() = default;

    bool Contains(uint32_t id) const { return m_ids.Contains(id); }

    // Both are false when they change nothing.
    bool Add(uint32_t id) { return !Contains(id) && m_ids.push_back(id); }
    bool Remove(uint32_t id) { return m_ids.Remove(id); }

protected:
    List<uint32_t> m_ids;
};

// Says which of a node's properties were overridden.
class PropertyOverrideCollection final : public NodeUserdata, public PropertyCollection {
public:
    static constexpr uint32_t s_ClassNameHash = NameHash("PropertyOverrideCollection");

    uint32_t GetClassRuntimeId() const override { return s_ClassNameHash; }
    bool Save(MemoryStream& stream, Node* node) override;
    // Stops with false at an id that is repeated.
    bool Load(MemoryStream& stream, Node* node) override;
};

}
