#pragma once

#include "core/threads/ThreadId.h"
#include "object/ControlAttributes.h"
#include "scene/Node.h"

#include <optional>

namespace morvik::fx {

// A control that a node has asked for.
struct ControlEntry {
    Ref<tilano::Node> node;
    Guid typeId;
    ControlAttributes attributes;
    std::optional<size_t> enclosing;  // the index of the entry of the nearest node around this one that has any
};

// While it stands, notes the control records that its own thread loads, in the order of the file.
class ControlRecorder {
public:
    ControlRecorder();
    ~ControlRecorder();

    ControlRecorder(const ControlRecorder&) = delete;
    ControlRecorder& operator=(const ControlRecorder&) = delete;

    List<ControlEntry> TakeEntries() { return std::move(m_entries); }

private:
    void OnNodeMetadata(tilano::Node* node, const Guid& typeId, const ControlAttributes& attributes);
    void OnNodeSerialized(tilano::Node* node);

    const ThreadId m_thread;
    List<ControlEntry> m_entries;
    std::optional<size_t> m_openEntry;  // the innermost whose node is still being read
};

}
