#pragma once

#include "core/math/Matrix4.h"
#include "core/math/Rectangle.h"

#include <cstdint>

namespace morvik::tilano {

// The list that a draw is queued in. A node's passes are a set of these bits.
struct DrawPass {
    enum Enum : uint32_t { Transparent = 1, Opaque = 2 };
};

struct DrawFlags {
    enum Enum : uint32_t {
        DepthTest = 0x01,
        DepthWrite = 0x02,
        TwoDimension = 0x04,
        Batched = 0x08,
        CullFront = 0x10,
        CullBack = 0x20,
    };
};

// What a node noted when it queued a draw, for when the draw is played.
struct DrawParams {
    static constexpr RealFloat kNoDepth = -1;

    uint32_t flags = 0;  // DrawFlags
    Matrix4 modelView;
    Matrix4 projection;
    Matrix4 modelViewProjection;
    RectangleI viewport;
    RealFloat depth = kNoDepth;  // from 1 down to 0 in the order of set-up, when the depth buffer orders the draws
};

}
