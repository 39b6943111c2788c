#pragma once

#include "scene/TransformNode.h"

namespace morvik::tilano {

// An invisible box that content places other nodes by. Layout stretches it, and it can be hit.
class Null : public TransformNode {
    MORVIK_NODE(Null, TransformNode)

public:
    // Before scaling.
    virtual SizeI GetSize() const { return {100, 100}; }
    void SetScaleViaSize(int width, int height);

    Vector3 GetBaseSize() const override;
    void SetLayoutSizeOffsetOverride(const Vector3& offset) override;
    void Emit(MemoryTracer* tracer) override;

protected:
    void InternalSelect(GraphicsDevice& device) override;
};

}
