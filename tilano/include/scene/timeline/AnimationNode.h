#pragma once

#include "scene/AnimationPlayState.h"
#include "scene/timeline/Timeline.h"

namespace morvik::tilano {

// Steps between a timeline and its children for the length of one animation. It carries them from where they were shown
// to where that timeline is now, as the play state's percentage goes to 0 or 1. A newer one may step in above it. No
// file creates one.
class AnimationNode : public Timeline {
    MORVIK_NODE(AnimationNode, Timeline)

public:
    struct PositionSample {
        RealFloat opacity = 0;
        Matrix4 worldMatrix;
    };

    // A newer one that decided about the children has been taken back.
    event<void()> OnDecisive;

    // Without a play state, as in a clone, it is a plain timeline.
    explicit AnimationNode(AnimationPlayState* playState = nullptr) : m_playState(playState) {}

    // The one between that node and its children; null when there is none.
    static AnimationNode* FindBelow(const Node& node);

    // A node without a parent becomes that one's only child, and leaves again. Not during an update.
    void AdoptParentsChildren(Timeline& parent);
    void UnAdoptParentsChildren();
    // Whether a newer one decides about the children: one that has not been taken back.
    bool IsFollowed() const;

    // From where the percentage shows the children now, they go to the parent's place as it goes to `end`.
    void SampleStartPosition(RealFloat end = 1);
    // The parent's place as of its last update.
    PositionSample SampleCurrentPosition() const;

protected:
    void InternalUpdate(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    void CalculateTransform(GraphicsDevice& device) override;

private:
    void TakeAfter(const Timeline& parent);
    void StartHere();
    RealFloat GetInfluence() const;
    RealFloat GetShare() const;
    void TweenDecomposedTransform();

    const Ref<AnimationPlayState> m_playState;
    RealFloat m_startOpacity = 0;
    Matrix4Decomposition m_start;
    RealFloat m_startPercentage = 0;
    RealFloat m_startInfluence = 1;
    RealFloat m_end = 0;
};

}
