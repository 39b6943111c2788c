#pragma once

#include "animation/IFxAnimationEndPoint.h"
#include "object/FxTimelineControl.h"

namespace morvik::fx::controls {

// A timeline control whose children can be animated out of it. It has no type id of its own.
class FxContainerBase : public FxTimelineControl {
public:
    // The place where it holds that child; null when it does not. Under the host lock.
    virtual Ref<IFxAnimationEndPoint> GetAnimationEndPointByChild(const Ref<FxNodeControl>& child) = 0;

protected:
    explicit FxContainerBase(FxObject* parent) : FxTimelineControl(parent) {}
};

}
