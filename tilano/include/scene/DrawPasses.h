#pragma once

#include "scene/DrawList.h"

// The ways to play a scene's draw lists. `total` is the number of draws in both lists together. Render thread.
namespace morvik::tilano {

// Nearest first and without blending, so that the depth buffer spares what is covered.
class OpaquePass {
public:
    explicit OpaquePass(DrawList& list) : m_list(list) {}

    void Draw(GraphicsDevice& device, uint32_t total);

private:
    void BeginPass(GraphicsDevice& device);
    void EndPass(GraphicsDevice& device) const;

    DrawList& m_list;
    bool m_wasBlending = false;
};

// Follows the opaque pass: farthest first, blended, and tested against the depths which that has left.
class TransparentPass {
public:
    explicit TransparentPass(DrawList& list) : m_list(list) {}

    void Draw(GraphicsDevice& device, uint32_t total);

private:
    void BeginPass(GraphicsDevice& device);
    void EndPass(GraphicsDevice& device) const;

    DrawList& m_list;
    bool m_wasBlending = false;
};

// Both lists in the order of set-up, blended and without the depth buffer. Leaves the device that way, unflushed.
class BackToFrontPass {
public:
    BackToFrontPass(DrawList& opaque, DrawList& transparent) : m_opaque(opaque), m_transparent(transparent) {}

    void Draw(GraphicsDevice& device);

private:
    DrawList& m_opaque;
    DrawList& m_transparent;
};

}
