#pragma once

#include "animation/IFxAnimationEndPoint.h"
#include "controls/FxSceneContainer.h"

namespace morvik::fx {

// A scene container as the place where a controls animation starts or ends. It takes nothing but scenes.
class FxSceneAnimationEndPoint final : public IFxAnimationEndPoint {
public:
    explicit FxSceneAnimationEndPoint(const Ref<controls::FxSceneContainer>& container) : m_container(container) {}

    void AttachChild(const Ref<FxNodeControl>& child) override;
    bool DetachChild(const Ref<FxNodeControl>& child) override;

private:
    const Ref<controls::FxSceneContainer> m_container;
};

}
