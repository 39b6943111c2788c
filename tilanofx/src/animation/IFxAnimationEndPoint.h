#pragma once

#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"

namespace morvik::fx {

class FxNodeControl;

// A place that a controls animation takes a control from, or puts it into. Under the host lock.
class IFxAnimationEndPoint : public Referenced {
public:
    virtual void AttachChild(const Ref<FxNodeControl>& child) = 0;
    // False when it is not there.
    virtual bool DetachChild(const Ref<FxNodeControl>& child) = 0;
};

}
