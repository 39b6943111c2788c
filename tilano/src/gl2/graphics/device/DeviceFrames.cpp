// What the device does around a frame's scenes: pending pictures, post-processing and presenting.

#include "gl2/graphics/GraphicsDeviceGL2.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "gl2/graphics/FullscreenQuad.h"
#include "gl2/graphics/egl/TilanoGLGraphicsContext.h"
#include "gl2/graphics/framebuffers/FramebufferGL2.h"
#include "gl2/graphics/framebuffers/TextureEffect.h"
#include "graphics/GraphicsStatistics.h"
#include "material/MaterialProperty.h"
#include "platform/TrimHeaps.h"
#include "scene/lights/ParallelLight.h"
#include "scene/timeline/Timeline.h"

namespace morvik::tilano {
namespace {

// Scales the four edges, not a position and a size: with a factor of 0.5, edges at 10 and 110 move
// to 5 and 55.
RectangleI Scale(const RectangleI& rectangle, RealFloat factor) {
    const auto scale = [=](int edge) { return SaturatingCast<int>(static_cast<RealFloat>(edge) * factor); };
    return {scale(rectangle.left), scale(rectangle.top), scale(rectangle.right), scale(rectangle.bottom)};
}

// Takes the request by value, because its rectangle is rescaled below and the caller's must stay
// as it was. A picture of 200 by 100 at scale 2 needs a target of 400 by 200. Returns null when
// that target cannot be made.
Ref<Texture> TakeSnapshot(GraphicsDeviceGL2& device, Timeline::SnapshotRequestInfo request) {
    const Vector3 size = request.timeline->GetPictureSize() * request.scale;
    const Framebuffer::InitParams params{SaturatingCast<uint32_t>(size.x), SaturatingCast<uint32_t>(size.y),
                                         FramebufferDepthOption::DepthStencil, TextureFormat::RGBA8888};
    const auto target = MakeRef<FramebufferGL2>();
    if (!target->Create(params)) {
        Debug::Trace(TraceLevel::Error, "Failed to create FBO fmt: %d w: %d h: %d\n", params.format, params.width,
                     params.height);
        return nullptr;
    }
    request.rectangle = Scale(request.rectangle, request.scale);
    Ref<Texture> picture;
    request.timeline->RenderToSnapshot(device, *target, picture, request);
    return picture;
}

}

// ---- Pictures that were asked for while no render target could change

void GraphicsDeviceGL2::ProcessPendingRendering(PendingRenderingMode mode) {
    // In another mode only the snapshots are handled, and the four steps here are passed over.
    if (mode == PendingRenderingMode::All) {
        TextureEffect::ProcessPending(*this);  // first: a freeze frame would keep an unfinished texture for good
        RenderPendingShadowMaps();             // likewise
        RenderPendingFreezeFrames();
        FramebufferGL2::ProcessPendingMips(*this);
    }
    ProcessPendingSnapshot();
    // The pictures may have left a shader of their own active, so the next draw starts from none.
    SetActiveShader(nullptr);
}

void GraphicsDeviceGL2::RenderPendingFreezeFrames() {
    Timeline::ProcessPendingFrozenTimelines([this](Timeline& timeline) {
        // The callback prepares the device for the timeline and also decides whether it is
        // rendered now; the answer goes back to the caller of this lambda.
        const bool isDue = m_setUpPicture(timeline);
        if (isDue) {
            timeline.RenderToFreezeFrame(*this);
        }
        return isDue;
    });
}

void GraphicsDeviceGL2::RenderPendingShadowMaps() {
    const size_t count = m_pendingShadowMapLights.size();
    for (size_t index = 0; index < count; ++index) {
        // An own reference keeps the light alive while its map is prepared, whatever happens to
        // the list.
        const Ref<ParallelLight> light = m_pendingShadowMapLights[index];
        light->PrepareShadowMap(*this, tilano_cast<Timeline>(light->GetParent()));
    }
    m_pendingShadowMapLights.resize(0);
}

void GraphicsDeviceGL2::ProcessPendingSnapshot() {
    if (!Timeline::GetPendingSnapshotTimelines().empty()) {
        Timeline::ProcessPendingSnapshots([this](const Timeline::SnapshotRequestInfo& request) {
            // Unlike for freeze frames, the answer is not used: a snapshot is attempted in any
            // case.
            m_setUpPicture(*request.timeline);
            return TakeSnapshot(*this, request);
        });
    }
}

// ---- Post-processing

bool GraphicsDeviceGL2::InitializeTargetBuffers() {
    const Framebuffer::InitParams params{
        static_cast<uint32_t>(GetViewport().Width()), static_cast<uint32_t>(GetViewport().Height()),
        FramebufferDepthOption::DepthTexture, DeviceFormatToTextureFormat(GetDeviceFormat())};
    // There are two because a pass reads one while it draws into the other. Their depth is a
    // texture as well, since RenderForPostProcess samples it.
    m_targetBuffers = {MakeRef<FramebufferGL2>(), MakeRef<FramebufferGL2>()};
    return m_targetBuffers.front()->Create(params) && m_targetBuffers.back()->Create(params);
}

// After drawing into A with B as the back buffer, a call makes A the back, ready to be sampled,
// and binds B. With `toWindow` B is not bound, so the last pass can go to the window.
void GraphicsDeviceGL2::SwapTargetBuffers(bool toWindow) {
    auto& [front, back] = m_targetBuffers;
    std::swap(front, back);
    // Unbound before it is read, as GL leaves sampling from the current render target undefined.
    if (back && back->IsBound()) {
        back->Unbind(*this);
    }
    if (front && !toWindow) {
        front->Bind(*this);
    }
}

FramebufferGL2* GraphicsDeviceGL2::GetFrontTargetBuffer() const {
    FramebufferGL2* front = m_targetBuffers.front();
    // An existing buffer counts only while it is bound, so null means that drawing does not go to
    // the front buffer.
    return front && front->IsBound() ? front : nullptr;
}

FramebufferGL2* GraphicsDeviceGL2::GetBackTargetBuffer() const {
    return m_targetBuffers.back();
}

void GraphicsDeviceGL2::RenderForPostProcess() {
    // Without target buffers there is nothing to sample, and no quad is drawn.
    if (const FramebufferGL2* back = GetBackTargetBuffer()) {
        m_postMaterial->SetTexture(blocks::kColorMap, back->GetColorTexture());
        m_postMaterial->SetTexture(NameHash("DepthMap"), back->GetDepthTexture());
        RenderFullscreenQuad();
    }
}

void GraphicsDeviceGL2::RenderFullscreenQuad() {
    // Batched geometry was asked for before the quad and must not end up on top of it.
    FlushBatchedDraws();
    DrawFullscreenQuad(*this, *m_postMaterial);
}

// ---- Presenting

void GraphicsDeviceGL2::Present(RealFloat frameTime) {
    // The last batches must be drawn before the swap to be part of this frame. They stay outside
    // the timing, which covers the swap alone.
    FlushBatchedDraws();
    const TimeLog::Scope timing(stats::Device_Present);
    m_context->SwapDisplaySurface(frameTime);
}

void GraphicsDeviceGL2::Finish() {
    glFinish();
}

// Without a GPU, textures lie in the heap, and the driver keeps those of its last two frames until it has drawn two
// more. Clears will do, of the buffers that hold nothing between two frames.
void GraphicsDeviceGL2::TrimMemory() {
    // The work may run later, so it looks the device up then; a captured one could be gone by that
    // time.
    RunOnRenderThread([] {
        if (GraphicsDeviceGL2* device = GetGraphicsDevice()) {
            for (int frame = 0; frame < 2; ++frame) {
                device->ClearBuffers(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT, device->GetClearColor());
                // Waits for the clear to complete, so that the driver is done with it before the
                // heaps are trimmed.
                device->Finish();
            }
            platform::TrimHeaps();
        }
    });
}

}
