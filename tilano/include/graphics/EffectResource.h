#pragma once

#include "core/memory/Referenced.h"

namespace morvik::tilano {

class GraphicsDevice;

// What all effects of one type share on one device. Made through the class registry, by the type's hash.
class EffectResource : public Referenced {
public:
    // A resource that fails here is dropped.
    virtual bool Initialize(GraphicsDevice& device) = 0;
};

}
