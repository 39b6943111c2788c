/*
 * Puts an animation node between a control's timeline and the timeline's children, steers it, and
 * takes it out again. InsertIntoTree comes first, HeadFor then sets the direction, and
 * RemoveFromTree ends the hold. All three work through the one AnimationNode made in the
 * constructor, whose play state comes from the caller and can drive several nodes at once.
 */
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

// Callers must allow for null, since no control is held before InsertIntoTree or after
// RemoveFromTree.
Ref<Timeline> FxControlsAnimationNode::GetControlTimeline() const {
    return m_control ? tilano_cast<Timeline>(m_control->GetNode()) : nullptr;
}

void FxControlsAnimationNode::InsertIntoTree(const Ref<FxNodeControl>& control) {
    m_control = control;
    if (const Ref<Timeline> timeline = GetControlTimeline()) {
        m_animationNode->AdoptParentsChildren(*timeline);
    }
}

void FxControlsAnimationNode::RemoveFromTree() {
    m_animationNode->OnDecisive.clear();  // the tree may hold the node until its next update, and the animation be gone
    m_animationNode->UnAdoptParentsChildren();
    const Ref<Timeline> timeline = GetControlTimeline();
    Node* parent = timeline ? timeline->GetParent() : nullptr;
    // A control that still has a parent among the objects, or still glides, keeps its place in the
    // tree.
    if (parent && !m_control->GetParent_HostLocked() && !m_control->IsGliding_HostLocked()) {
        parent->Detach(timeline);  // another scene has taken its place, and it was seen for the glide only
        timeline->Position.SetConstant({});
    }
    m_control = nullptr;
}

void FxControlsAnimationNode::HeadFor(RealFloat end) {
    m_animationNode->SampleStartPosition(end);
    Ref<AnimationNode> older = m_animationNode;
    // Heading for 0 takes this change back, so each older node below is told in turn, until
    // FindBelow yields none. For 1 the loop ends before its first lookup. The Ref keeps a node
    // alive while its handlers run.
    while (end == 0 && (older = AnimationNode::FindBelow(*older))) {
        older->OnDecisive();
    }
}

void FxControlsAnimationNode::MoveToNewParent(const Ref<FxScene>& scene, IFxAnimationEndPoint& to) {
    // Attaching comes first, so that the updates below reach the new parent.
    to.AttachChild(scene);
    const Ref<Timeline> timeline = scene ? scene->GetTimeline() : nullptr;
    if (timeline) {  // its new parent may be skipping its children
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
