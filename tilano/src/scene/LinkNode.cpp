/*
 * Swaps a link node for the timeline that its file path names, looked up relative to the current
 * chunk file's folder. Attachment starts this, unless the host wants links left unresolved.
 */
#include "scene/LinkNode.h"

#include "scene/timeline/Timeline.h"

#include "content/IHostInterface.h"
#include "content/Loading.h"

#include "core/diagnostics/Trace.h"
#include "core/io/Path.h"

namespace morvik::tilano {

LinkNode::LinkNode() {
    m_properties.Register("FilePath", &FilePath);
}

void LinkNode::OnNodeAttached() {
    if (!IsHostInMode(HOST_MODE_UNRESOLVED_LINKS)) {
        Resolve();
    }
}

bool LinkNode::Resolve() {
    Node* parent = GetParent();
    if (!parent) {
        return false;
    }
    Debug::Trace(TraceLevel::Info, "Resolving link to: %s\n", FilePath.Value());
    const String path = ConcatenatePaths(GetChunkFileFolderPath(), FilePath.Value());
    const Ref<Timeline> scene = LoadTimeline(path, {}, /*prepare=*/true, /*applyLayout=*/true);
    if (!scene) {
        return false;
    }
    scene->StandInFor(*this);
    // AttachBefore finds the slot through this node, so the link must still be in the list. If
    // attaching fails, the link stays.
    return parent->AttachBefore(this, scene) && parent->Detach(this);
}

void LinkNode::Emit(MemoryTracer* tracer) {
    TransformNode::Emit(tracer);
    tracer->EmitTag(u"LinkNode");
}

}
