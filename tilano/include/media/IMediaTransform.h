#pragma once

#include "media/IMediaFrame.h"

namespace morvik::tilano {

// Works on frames as they pass.
class IMediaTransform : public Referenced {
public:
    virtual void Process(const Ref<IMediaFrame>& frame) = 0;
};

}
