#pragma once

#include "animation/IFxAnimationEndPoint.h"
#include "scene/timeline/AnimationNode.h"
#include "view/FxScene.h"

namespace morvik::fx::controls {

// The hold of a controls animation on one control: it keeps an AnimationNode between that control's timeline and the
// timeline's children. It passes for an empty scene, and stands in no tree of objects. Under the host lock.
class FxControlsAnimationNode : public FxScene {
public:
    static Ref<FxControlsAnimationNode> CreateInstance(tilano::AnimationPlayState* playState);
    ~FxControlsAnimationNode() override;

    // The control will glide from where it was last shown.
    void InsertIntoTree(const Ref<FxNodeControl>& control);
    void RemoveFromTree();
    // From where it is seen, the control goes to where it belongs as the percentage goes to `end`.
    void HeadFor(RealFloat end);
    // Whether a newer animation decides about the control.
    bool IsFollowed() const { return m_animationNode->IsFollowed(); }
    // That one has been taken back.
    event<void()>& OnDecisive() { return m_animationNode->OnDecisive; }
    // For any scene, held or not.
    static void MoveToNewParent(const Ref<FxScene>& scene, IFxAnimationEndPoint& to);

    void Emit(tilano::MemoryTracer* tracer) override;

protected:
    explicit FxControlsAnimationNode(tilano::AnimationPlayState* playState);

private:
    Ref<tilano::Timeline> GetControlTimeline() const;

    const Ref<tilano::AnimationNode> m_animationNode;
    Ref<FxNodeControl> m_control;
};

}
