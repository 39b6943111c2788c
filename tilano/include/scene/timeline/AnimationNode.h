#pragma once

#include "scene/AnimationPlayState.h"
#include "scene/timeline/Timeline.h"

namespace morvik::tilano {

// Steps between a timeline and its children for the length of one animation. It shows them where that timeline once
// was, and carries them to where it is now as the play state's percentage goes from 0 to 1. No file creates one.
class AnimationNode : public Timeline {
    MORVIK_NODE(AnimationNode, Timeline)

public:
    struct PositionSample {
        RealFloat opacity = 0;
        Matrix4 worldMatrix;
    };

    // Without a play state, as in a clone, it is a plain timeline.
    explicit AnimationNode(AnimationPlayState* playState = nullptr) : m_playState(playState) {}

    // The one between that node and its children; null when there is none.
    static AnimationNode* FindBelow(const Node& node);

    // A node without a parent becomes that one's only child, and leaves again. Not during an update.
    void AdoptParentsChildren(Timeline& parent);
    void UnAdoptParentsChildren();

    // Both take the parent's place as of its last update.
    void SampleStartPosition();
    PositionSample SampleCurrentPosition() const;

protected:
    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    void CalculateTransform(GraphicsDevice& device) override;

private:
    void TakeAfter(const Timeline& parent);
    void TweenDecomposedTransform();

    const Ref<AnimationPlayState> m_playState;
    RealFloat m_startOpacity = 0;
    Matrix4Decomposition m_start;
};

}
