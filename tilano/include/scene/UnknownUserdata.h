#pragma once

#include "core/memory/Binary.h"
#include "scene/NodeUserdata.h"

namespace morvik::tilano {

// Carries a record of a class that is not registered from loading to saving, unchanged.
class UnknownUserdata final : public NodeUserdata {
public:
    static constexpr uint32_t s_ClassNameHash = NameHash("UnknownUserdata");

    explicit UnknownUserdata(uint32_t serializationId) : m_serializationId(serializationId) {}

    uint32_t GetClassRuntimeId() const override { return s_ClassNameHash; }
    uint32_t GetClassSerializationId() const override { return m_serializationId; }

    bool Save(MemoryStream& stream, Node* node) override;
    bool Load(MemoryStream& stream, Node* node) override;

private:
    uint32_t m_serializationId;
    Binary m_bytes;
};

}
