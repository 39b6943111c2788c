#pragma once

#include "graphics/VertexData.h"

namespace morvik::tilano {

// Draws from client memory, never from a buffer object. Render thread.
class VertexDataGL2 final : public VertexData {
public:
    void Draw() const override;
};

}
