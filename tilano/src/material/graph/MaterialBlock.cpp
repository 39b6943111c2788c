/*
 * Holds what material blocks have in common: a name with its hash as ID, the lists of ports, and
 * the walks through the graph. A block reaches others through the peers of its inputs, so a walk
 * leads from a result back to its sources. Which blocks are in use is flagged in the bytes of a
 * configuration, not in the blocks. A changed setting drops the selected configuration of a
 * property only if the block is flagged there.
 */
#include "material/graph/MaterialBlock.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"
#include "material/MaterialProperty.h"

#include <algorithm>

namespace morvik::tilano {
namespace {

template <typename Port>
Port* FindPort(const std::vector<Port*>& ports, uint32_t id) {
    const auto found = std::ranges::find(ports, id, &Port::GetId);
    return found == ports.end() ? nullptr : *found;
}

}

// Ports, offsets and the visit stamp are left alone, so the target keeps its own connections.
MaterialBlock& MaterialBlock::operator=(const MaterialBlock& other) {
    m_name = other.m_name;
    m_id = other.m_id;
    m_persistent = other.m_persistent;
    m_needsStraightColor = other.m_needsStraightColor;
    return *this;
}

void MaterialBlock::SetName(const String& name) {
    m_name = name;
    m_id = name.Hash();
}

bool MaterialBlock::operator==(const MaterialBlock& other) const {
    return GetSerializeType() == other.GetSerializeType() && m_name.View() == other.m_name.View() &&
           m_persistent == other.m_persistent;
}

bool MaterialBlock::Save(Serializer& out) const {
    return out.Write("Name", m_name) && out.Write("PersistentProperties", m_persistent);
}

bool MaterialBlock::Load(Deserializer& in) {
    String name;
    if (!in.Read("Name", name) || !in.Read("PersistentProperties", m_persistent)) {
        return false;
    }
    SetName(name.Buffered());
    return true;
}

void MaterialBlock::Emit(MemoryTracer* tracer) {
    const size_t portLists = (m_inputs.size() + m_outputs.size()) * sizeof(void*);
    tracer->EmitAllocation(SizeOf() + m_name.size() * sizeof(char16_t) + portLists, MemoryType::Material);
}

MaterialInput* MaterialBlock::GetInput(uint32_t portId) const {
    return FindPort(m_inputs, portId);
}

MaterialOutput* MaterialBlock::GetOutput(uint32_t portId) const {
    return FindPort(m_outputs, portId);
}

bool MaterialBlock::VisitInputPeers(const std::function<bool(MaterialBlock&)>& visitor, uint64_t stamp) {
    // The block is marked before its inputs are followed, so one that several paths reach is
    // visited once, and a cycle ends. Each walk needs a new stamp, even after one that was cut
    // short.
    if (std::exchange(m_visitStamp, stamp) == stamp) {
        return true;
    }
    for (const MaterialInput* input : m_inputs) {
        MaterialBlock* peer = input->GetPeerParent();
        if (!peer || !peer->VisitInputPeers(visitor, stamp)) {
            return false;
        }
    }
    // Comes after the inputs, so without cycles the visitor sees a block later than its sources.
    return visitor(*this);
}

void MaterialBlock::SetOffsets(size_t configOffset, size_t instanceOffset) {
    m_configOffset = configOffset;
    m_instanceOffset = instanceOffset;
}

void MaterialBlock::Disconnect() {
    for (MaterialInput* input : m_inputs) {
        input->UnsafeConnect(nullptr);
    }
}

void MaterialBlock::SetEnabledFlags(std::byte* config) const {
    Config& record = GetConfig(config);
    // A flag that is already set ends the walk here, so stale flags have to be cleared first or
    // the blocks behind them are missed.
    if (std::exchange(record.enabled, true)) {
        return;
    }
    for (const MaterialInput* input : m_inputs) {
        // The key decides which inputs count, so a source behind unused inputs alone stays
        // disabled. A used input has to be connected.
        if (UsesInput(*input, record.key)) {
            input->GetPeerParent()->SetEnabledFlags(config);
        }
    }
}

void MaterialBlock::ClearEnabledFlags(std::byte* config) const {
    // Serves both as queue and as record of what was reached. Inputs are followed whatever the key
    // says, so flags set under another key are cleared too.
    std::vector<const MaterialBlock*> reached = {this};
    for (size_t next = 0; next < reached.size(); ++next) {
        reached[next]->GetConfig(config).enabled = false;
        for (const MaterialInput* input : reached[next]->m_inputs) {
            if (std::ranges::count(reached, input->GetPeerParent()) == 0) {
                reached.push_back(input->GetPeerParent());
            }
        }
    }
}

void MaterialBlock::BlockConfigChanged(std::byte* instance) const {
    Ref<MaterialConfig>& selected = GetOwner(instance).m_config;
    if (selected && GetConfig(selected->GetBytes()).enabled) {
        selected.reset();
    }
}

MaterialProperty& MaterialBlock::GetOwner(std::byte* instance) {
    // The instance bytes begin with a pointer to the property that owns them.
    return **std::launder(reinterpret_cast<MaterialProperty**>(instance));
}

}
