#pragma once

#include "core/callables/MulticastEvent.h"
#include "core/registry/Guid.h"
#include "object/ControlAttributes.h"
#include "scene/FindNode.h"
#include "scene/NodeUserdata.h"

namespace morvik::fx {

// The record by which a node of a scene file asks for a control: the control's type id and its attributes.
//
// It is stored as the 16 bytes of the id, a 32-bit count, and that many pairs of key and value. A text is a 16-bit
// count of UTF-16 units, and the units. Counts and units are big-endian.
class ControlInformation final : public tilano::NodeUserdata {
public:
    using LoadedEvent = event<void(tilano::Node* node, const Guid& typeId, const ControlAttributes& attributes)>;

    static constexpr uint32_t s_ClassNameHash = NameHash("ControlInformation");

    // Raised by Load and Reload of every record, on the thread that loads.
    static LoadedEvent& OnControlLoaded();

    // For those who write scenes: has the node ask for a control of that type and name.
    static void AddTo(tilano::Node& node, const Guid& typeId, const String& controlName,
                      const ControlAttributes& furtherAttributes = {});

    ControlInformation() = default;
    ControlInformation(const Guid& typeId, ControlAttributes attributes)
        : m_typeId(typeId), m_attributes(std::move(attributes)) {}

    const Guid& GetTypeId() const { return m_typeId; }
    const ControlAttributes& GetAttributes() const { return m_attributes; }

    uint32_t GetClassRuntimeId() const override { return s_ClassNameHash; }
    // False when a text is too long for its count.
    bool Save(MemoryStream& stream, tilano::Node* node) override;
    // False, and nothing is raised, when the bytes end too early.
    bool Load(MemoryStream& stream, tilano::Node* node) override;
    bool Reload(tilano::Node* node) override;
    void Emit(tilano::MemoryTracer* tracer) override;

private:
    Guid m_typeId;
    ControlAttributes m_attributes;
};

struct NodeValidation {
    // An attribute of the node's record. False, and `value` is left alone, when there is no such thing.
    static bool GetPropertyValue(tilano::Node* node, const String& key, String& value);

    // Whether there is a T of that name at or below the control's node. It warns when there is none.
    template <class T>
    static bool FindAndValidateNode(tilano::Node* node, const String& name) {
        const bool found = tilano::FindNode<T>(node, name) != nullptr;
        if (!found) {
            WarnOfMissingNode(*node, name);
        }
        return found;
    }

private:
    static void WarnOfMissingNode(tilano::Node& node, const String& name);
};

}
