/*
 * Turns two events, a record being loaded and a node being finished, into a flat list of entries
 * that point to their enclosing entry. The open entries form a stack, linked by index through the
 * entries themselves, with m_openEntry as its top.
 */
#include "view/ControlRecorder.h"

#include "view/ControlInformation.h"

namespace morvik::fx {

using namespace tilano;

ControlRecorder::ControlRecorder() : m_thread(ThreadId::Current()) {
    ControlInformation::OnControlLoaded().connect(this, &ControlRecorder::OnNodeMetadata);
    Node::EndNodeSerialization().connect(this, &ControlRecorder::OnNodeSerialized);
}

ControlRecorder::~ControlRecorder() {
    Node::EndNodeSerialization().disconnect(this, &ControlRecorder::OnNodeSerialized);
    ControlInformation::OnControlLoaded().disconnect(this, &ControlRecorder::OnNodeMetadata);
}

void ControlRecorder::OnNodeMetadata(Node* node, const Guid& typeId, const ControlAttributes& attributes) {
    if (m_thread.IsCurrent()) {
        m_entries.push_back({node, typeId, attributes, m_openEntry});
        m_openEntry = m_entries.size() - 1;
    }
}

// A node that fails to load never ends, so this closes whatever is still open inside the one that does.
void ControlRecorder::OnNodeSerialized(Node* node) {
    if (!m_thread.IsCurrent()) {
        return;
    }
    // Goes outwards from the innermost entry. If 0 encloses 1 and 1 encloses 2, the end of the
    // node of 1 leaves 0 open and closes 2 as well. A node without an entry changes nothing.
    for (std::optional<size_t> open = m_openEntry; open; open = m_entries[*open].enclosing) {
        if (m_entries[*open].node == node) {
            m_openEntry = m_entries[*open].enclosing;
        }
    }
}

}
