/*
 * Draws the collected lists in one of two ways. OpaquePass writes depth and TransparentPass tests
 * against it without writing, so the opaque pass has to come first; both put blending back as they
 * found it. BackToFrontPass needs no depth and merges the two lists by draw index instead.
 */
#include "scene/DrawPasses.h"

#include "graphics/GraphicsDevice.h"

namespace morvik::tilano {

using Direction = DrawList::Iterator::Direction;

void OpaquePass::Draw(GraphicsDevice& device, uint32_t total) {
    BeginPass(device);
    // The last entry is the frontmost, so starting there lets the depth test reject covered pixels
    // behind it.
    for (DrawList::Iterator draw(m_list, Direction::LastToFirst); !draw.AtEnd(); draw.Next()) {
        draw.Draw(device, DrawPass::Opaque, total);
    }
    EndPass(device);
}

void OpaquePass::BeginPass(GraphicsDevice& device) {
    device.SetDepthTestEnabled(true);
    device.SetDepthWriteEnabled(true);
    m_wasBlending = device.IsBlendingEnabled();
    if (m_wasBlending) {
        device.SetBlendingEnabled(false);
    }
}

void OpaquePass::EndPass(GraphicsDevice& device) const {
    // Batched draws must go out before blending is switched back, or they would be rendered with
    // the wrong state.
    device.FlushBatchedDraws();
    if (m_wasBlending) {
        device.SetBlendingEnabled(true);
    }
}

void TransparentPass::Draw(GraphicsDevice& device, uint32_t total) {
    BeginPass(device);
    for (DrawList::Iterator draw(m_list, Direction::FirstToLast); !draw.AtEnd(); draw.Next()) {
        draw.Draw(device, DrawPass::Transparent, total);
    }
    EndPass(device);
}

void TransparentPass::BeginPass(GraphicsDevice& device) {
    device.SetDepthTestEnabled(true);
    device.SetDepthWriteEnabled(false);
    m_wasBlending = device.IsBlendingEnabled();
    if (!m_wasBlending) {
        device.SetBlendingEnabled(true);
    }
}

void TransparentPass::EndPass(GraphicsDevice& device) const {
    device.FlushBatchedDraws();
    if (!m_wasBlending) {
        device.SetBlendingEnabled(false);
    }
    device.SetDepthWriteEnabled(true);
}

void BackToFrontPass::Draw(GraphicsDevice& device) {
    device.SetDepthTestEnabled(false);
    device.SetDepthWriteEnabled(false);
    device.SetBlendingEnabled(true);

    DrawList::Iterator opaque(m_opaque, Direction::FirstToLast);
    DrawList::Iterator transparent(m_transparent, Direction::FirstToLast);
    while (!opaque.AtEnd() || !transparent.AtEnd()) {
        // Takes the lower index next, so opaque 0, 3 and transparent 1, 2 come out as 0, 1, 2, 3.
        // This relies on both lists being in ascending order; on a tie the opaque draw goes first.
        if (opaque.AtEnd() || (!transparent.AtEnd() && transparent.GetDrawIndex() < opaque.GetDrawIndex())) {
            transparent.Draw(device, DrawPass::Transparent, 0);
            transparent.Next();
        } else {
            opaque.Draw(device, DrawPass::Opaque, 0);
            opaque.Next();
        }
    }
}

}
