/*
 * Reads and writes the layout offsets of one node for callers on any thread, with getters that
 * wait for the answer and setters that post the change.
 */
#include "object/FxLayoutSession.h"

#include "host/HostCalls.h"
#include "host/ids/NativeIdReferenced.h"

namespace morvik::fx {

Ref<FxLayoutSession> FxLayoutSession::CreateInstance(const Ref<tilano::Node>& node) {
    return MakeRef<NativeIdReferenced<FxLayoutSession>>(node);
}

Vector3 FxLayoutSession::GetDeltaPosition() const {
    return CallAndWait(Rule::HostLock, [this] { return m_node->GetLayoutPositionOffset(); });
}

void FxLayoutSession::SetDeltaPosition(const Vector3& offset) {
    // Post also receives a reference to the session, since the caller may drop its own before the
    // change runs.
    Post(Rule::HostLock, Ref(this), [this, offset] { m_node->SetLayoutPositionOffset(offset); });
}

Vector3 FxLayoutSession::GetDeltaSize() const {
    return CallAndWait(Rule::HostLock, [this] { return m_node->GetLayoutSizeOffset(); });
}

void FxLayoutSession::SetDeltaSize(const Vector3& offset) {
    Post(Rule::HostLock, Ref(this), [this, offset] { m_node->SetLayoutSizeOffset(offset); });
}

}
