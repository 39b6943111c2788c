#include "scene/timeline/AnimationNode.h"

#include "scene/Dirty.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>
#include <cmath>

namespace morvik::tilano {

namespace {

// In their order.
void MoveChildren(Timeline& from, Timeline& to) {
    from.BeginNodeUpdate();
    to.BeginNodeUpdate();
    for (const Ref<Node>& child : List(from.GetChildren())) {
        from.Detach(child);
        to.Attach(child);
    }
    to.EndNodeUpdate();
    from.EndNodeUpdate();
}

Matrix4 RotationBy(const Quaternion& rotation) {
    Matrix4 matrix;
    matrix.SetRotation(rotation);
    return matrix;
}

// The local matrix which, below a parent at `current`, puts a child that share of the way from `start` to there.
Matrix4 TweenBelow(const Matrix4Decomposition& start, const Matrix4Decomposition& current, RealFloat share) {
    Matrix4 matrix = Matrix4::Scale(Tween(share, 1, start.scale, current.scale));
    matrix = matrix * RotationBy(Tween(share, 1, start.rotation, current.rotation));
    matrix.AddTranslation((start.translation - current.translation) * (1 - share));

    matrix = matrix * RotationBy(current.inverseRotation);
    matrix.AddScale(current.inverseScale);
    return matrix;
}

}

// ---- Stepping in and out

AnimationNode* AnimationNode::FindBelow(const Node& node) {
    const List<Ref<Node>>& children = node.GetChildren();
    return children.empty() ? nullptr : tilano_cast<AnimationNode>(children[0]);
}

void AnimationNode::AdoptParentsChildren(Timeline& parent) {
    TakeAfter(parent);
    if (const AnimationNode* child = FindBelow(parent)) {
        Debug::Trace(TraceLevel::Debug, "%s (%d) child is an animation node: parent=%p, this=%p, child=%p\n", __func__,
                     __LINE__, &parent, this, child);
    }
    MoveChildren(parent, *this);
    parent.Attach(this);
}

void AnimationNode::TakeAfter(const Timeline& parent) {
    Name = parent.Name.Value() + u"AnimationNodeSub";
    Opacity = parent.Opacity.Value();
    Enabled = parent.Enabled.Value();
    Dimensions = parent.Dimensions.Value();
    FramesPerSecond = parent.FramesPerSecond.Value();
    TimelineDuration = parent.TimelineDuration.Value();

    // The children must go on seeing the parent's frame, which has the parent's own offsets in it already.
    Synchronous = true;
    InFrame = 0;
    TimelineInFrame = 0;
    SetFrame(parent.GetFrame());
    StandInPlaceOf(parent);  // it may be asked, or leave, before its first update
    m_isPlaced = true;

    // It hands on what layout gives the parent. The children bring along what that has given them already.
    LayoutAlignment = Alignment{Alignment::Stretch, Alignment::Stretch, Alignment::Stretch};
    SetLayoutSizeOffset(parent.GetLayoutSizeOffset());
}

void AnimationNode::UnAdoptParentsChildren() {
    Debug::Trace(TraceLevel::Debug, "%s (%d) AnimationNode=%p  \n", __func__, __LINE__, this);
    auto* parent = tilano_cast<Timeline>(GetParent());
    if (!parent) {
        return;
    }
    const Ref<AnimationNode> self = this;
    const bool carries = FindBelow(*parent) == this;
    parent->Detach(this);
    if (!carries) {
        MoveChildren(*this, *parent);  // older ones, which go on
        return;
    }
    // Older ones get the children back only if it was taken back. Else they go on playing beside them.
    AnimationNode* carrier = this;
    while (AnimationNode* older = m_playState->GetPercentage() > 0 ? FindBelow(*carrier) : nullptr) {
        carrier = older;
        carrier->m_startPercentage = carrier->m_end;  // whatever may be put there is not carried anywhere
    }
    MoveChildren(*carrier, *parent);
    MoveChildren(*this, *parent);
    parent->StandInPlaceOf(*carrier);  // for the next animation, which may sample it before its update
    auto* newer = tilano_cast<AnimationNode>(parent);
    if (newer && m_playState->GetPercentage() < 1) {  // one that has arrived was no longer seen
        newer->StartHere();
    }
}

bool AnimationNode::IsFollowed() const {
    const Node* parent = GetParent();
    const auto* newer = tilano_cast<AnimationNode>(parent);
    return parent && (FindBelow(*parent) != this || (newer && (newer->m_end > 0 || newer->IsFollowed())));
}

// ---- Gliding

void AnimationNode::SampleStartPosition(RealFloat end) {
    if (auto* newer = tilano_cast<AnimationNode>(GetParent())) {
        newer->SampleStartPosition(newer->m_end);  // it takes this one to another place now
    }
    if (end == m_end && end == m_startPercentage) {
        return;  // it has no way to go, and is where it was last shown
    }
    TweenDecomposedTransform();  // the percentage may have been set since the last update
    const PositionSample parent = SampleCurrentPosition();
    m_worldMatrix = m_localMatrix * parent.worldMatrix;
    m_effectiveOpacity = Opacity.Value() * parent.opacity;
    StartHere();
    m_end = end;
}

void AnimationNode::StartHere() {
    m_startPercentage = m_playState->GetPercentage();
    m_startInfluence = GetInfluence();
    m_startOpacity = m_effectiveOpacity;
    ComputeRotationAndScale(m_worldMatrix, m_start);  // one that is too small for that grows from nothing
}

// Newer ones take the children over on their way, and give them back when they are taken back.
RealFloat AnimationNode::GetInfluence() const {
    const auto* newer = tilano_cast<AnimationNode>(GetParent());
    return newer ? newer->GetInfluence() * (1 - newer->m_playState->GetPercentage()) : 1;
}

// How far the children have come. An influence that has grown since the start counts for no more than it did there.
RealFloat AnimationNode::GetShare() const {
    const RealFloat way = (m_end - m_startPercentage) * m_startInfluence;
    const RealFloat most = std::abs(m_startInfluence);
    const RealFloat influence = std::clamp(GetInfluence(), -most, most);
    return way == 0 ? 1 : 1 - (m_end - m_playState->GetPercentage()) * influence / way;
}

AnimationNode::PositionSample AnimationNode::SampleCurrentPosition() const {
    const Node* parent = GetParent();
    return parent ? PositionSample{parent->GetOpacity(), parent->GetWorldMatrix()} : PositionSample();
}

void AnimationNode::InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) {
    if (m_playState) {
        m_playState->Update(dt, time);
        m_transformDirty = true;  // its parent may move even while it stands still
        if (m_playState->IsPlaying()) {
            Dirty::SetDirty();
        }
    }
    Timeline::InternalUpdate(device, dt, time, synchronous);
}

void AnimationNode::CalculateTransform(GraphicsDevice& device) {
    if (!m_playState) {
        Timeline::CalculateTransform(device);
    } else if (m_transformDirty) {
        TweenDecomposedTransform();
    }
}

void AnimationNode::TweenDecomposedTransform() {
    const RealFloat share = GetShare();
    const PositionSample now = SampleCurrentPosition();

    Matrix4Decomposition current;
    const bool decomposed = ComputeRotationAndScale(now.worldMatrix, current);
    m_localMatrix = decomposed ? TweenBelow(m_start, current, share) : Matrix4::Identity;

    const RealFloat startFactor = now.opacity > 0 ? m_startOpacity / now.opacity : 1;
    Opacity = startFactor + (1 - startFactor) * share;
    m_transformDirty = false;
}

}
