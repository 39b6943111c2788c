#pragma once

#include "core/memory/Referenced.h"

namespace morvik::tilano {

class GraphicsDevice;
class TransformNode;
struct RenderObject;

// A family of fixed programs that draws one kind of render object without the material system. Render thread.
class ShaderPolicy : public Referenced {
public:
    // The node gives matrix, depth, opacity and overlay; only masks have none. False when something was not drawn.
    virtual bool Draw(GraphicsDevice& /*device*/, TransformNode* /*node*/, RenderObject* /*object*/) { return false; }
};

}
