#include "animation/FxControlsAnimationNode.h"

#include "core/diagnostics/Trace.h"
#include "host/ids/NativeIdReferenced.h"

namespace morvik::fx::controls {

using namespace tilano;

Ref<FxControlsAnimationNode> FxControlsAnimationNode::CreateInstance(AnimationPlayState* playState) {
    return MakeRef<NativeWeakIdReferenced<FxControlsAnimationNode>>(playState);
}

FxControlsAnimationNode::FxControlsAnimationNode(AnimationPlayState* playState)
    : m_animationNode(MakeRef<AnimationNode>(playState)) {
    Debug::Trace(TraceLevel::Debug, "%s (%d) FxControlsAnimationNode=%p\n", __func__, __LINE__, this);
}

FxControlsAnimationNode::~FxControlsAnimationNode() {
    Debug::Trace(TraceLevel::Debug, "%s (%d) FxControlsAnimationNode=%p\n", __func__, __LINE__, this);
}

Ref<Timeline> FxControlsAnimationNode::GetControlTimeline() const {
    return m_control ? tilano_cast<Timeline>(m_control->GetNode()) : nullptr;
}

void FxControlsAnimationNode::InsertIntoTree(const Ref<FxNodeControl>& control) {
    m_control = control;
    if (const Ref<Timeline> timeline = GetControlTimeline()) {
        m_animationNode->AdoptParentsChildren(*timeline);
        m_animationNode->SampleStartPosition();
    }
}

void FxControlsAnimationNode::RemoveFromTree() {
    m_animationNode->UnAdoptParentsChildren();
    m_control = nullptr;
}

void FxControlsAnimationNode::MoveToNewParent(IFxAnimationEndPoint& to, IFxAnimationEndPoint& from) {
    from.DetachChild(m_control);
    to.AttachChild(m_control);
    if (const Ref<Timeline> timeline = GetControlTimeline()) {  // its new parent may be skipping its children
        timeline->ForceUpdate();
        timeline->ForceParentUpdate();
    }
}

void FxControlsAnimationNode::Emit(MemoryTracer* tracer) {
    FxScene::Emit(tracer);
    tracer->EmitAllocation(sizeof(FxControlsAnimationNode) - sizeof(FxScene), MemoryType::Control);
    tracer->EmitObject(m_animationNode);
}

}
