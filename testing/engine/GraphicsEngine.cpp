/*
 * Starts the engine on a host that it owns, gives it a GLES2 device with an off-screen window, and
 * turns what is drawn into pictures. The render queue and the host have to be there before the
 * engine starts, and the device goes before the engine shuts down. Each picture ends in the
 * private Read, which flushes batched draws, checks for GL errors and copies the pixels. The
 * device can be stopped and started again in between, with the same surface, format and cache
 * folder.
 */
#include "testing/engine/GraphicsEngine.h"

#include "gl2/graphics/FullscreenQuad.h"
#include "gl2/graphics/framebuffers/FramebufferGL2.h"
#include "gl2/scene/CameraGL2.h"
#include "graphics/OffScreenWindow.h"
#include "material/MaterialProperty.h"
#include "scene/timeline/Timeline.h"
#include "testing/DeviceRoot.h"
#include "tilano/Engine.h"

#include <stdexcept>

namespace morvik::test {
namespace {

// glGetError hands out a recorded error and clears it, so one error is not reported again by the
// next check. The failure does not end the test: a GL_INVALID_OPERATION shows as 0x502 and the
// code after it still runs.
void ExpectNoGLError() {
    if (const GLenum error = glGetError(); error != GL_NO_ERROR) {
        ADD_FAILURE() << "GL error 0x" << std::hex << error;
    }
}

}

GraphicsEngine::GraphicsEngine(int width, int height, tilano::DeviceFormat format, String cacheFolder)
    : m_surface{0, 0, width, height}, m_format(format), m_cacheFolder(std::move(cacheFolder)) {
    DeviceRoot();
    // The host gets its dispatcher before the engine gets the host, so the engine never sees it
    // without one.
    m_host.renderDispatcher = &m_renderQueue;
    tilano::Initialize(&m_host);
    tilano::Graphics::Initialize(/*nullGraphics=*/false);
    StartDevice();
}

GraphicsEngine::~GraphicsEngine() {
    StopDevice();
    tilano::Shutdown();
}

void GraphicsEngine::StartDevice() {
    // The cast is unchecked. It relies on the constructor having asked for real graphics, not null
    // graphics.
    m_device.reset(static_cast<tilano::GraphicsDeviceGL2*>(tilano::Graphics::CreateDevice()));
    m_host.device = m_device.get();
    const SizeI size{m_surface.Width(), m_surface.Height()};
    const auto window = MakeRef<tilano::OffScreenWindow>(size.width, size.height);
    if (!m_device->Initialize(window, m_format, size, /*msaaSamples=*/0, m_cacheFolder)) {
        throw std::runtime_error("the graphics device does not start");
    }
    m_device->ApplyViewport(m_surface);
}

void GraphicsEngine::StopDevice() {
    // A second stop does nothing, so the destructor may follow a StopDevice of the test.
    if (m_device) {
        // Queued work may still need the device, and the error check needs its GL context, so both
        // come before the reset.
        RunRenderQueue();
        ExpectNoGLError();
        m_device.reset();
        m_host.device = nullptr;
    }
}

void GraphicsEngine::RestartDevice() {
    StopDevice();
    StartDevice();
}

Picture GraphicsEngine::Draw(const std::function<void()>& draw) {
    m_device->ApplyViewport(m_surface);
    m_device->ForceClear();
    // DrawTexture leaves blending off, so it is switched on for each picture.
    m_device->SetBlendingEnabled(true);
    draw();
    return Read();
}

Picture GraphicsEngine::DrawFrame(tilano::Timeline& scene, RealFloat dt) {
    tilano::GraphicsDeviceGL2& device = *m_device;
    device.BeginFrame();
    device.SetViewport(m_surface);
    scene.UpdateSynchronous(device, dt);
    device.ProcessPendingRendering(tilano::PendingRenderingMode::All);

    device.BeginScene();
    device.DrawSetup(&scene);
    device.EndScene(/*clear=*/true);
    // The pixels are taken before the queue runs and the frame ends, so neither can change this
    // picture.
    Picture picture = Read();

    RunRenderQueue();
    device.EndFrame(/*rendered=*/true);
    return picture;
}

Picture GraphicsEngine::DrawTexture(tilano::Texture& texture) {
    const auto [width, height] = texture.GetDimensions();
    tilano::FramebufferGL2 target;
    if (!target.Create({.width = static_cast<uint32_t>(width),
                        .height = static_cast<uint32_t>(height),
                        .format = tilano::TextureFormat::RGBA8888})) {
        throw std::runtime_error("there is no framebuffer of the texture's size");
    }
    tilano::MaterialProperty copy;
    copy.SetMaterial(tilano::materials::kMip);
    copy.SetEnabled(tilano::switches::kUVTransform, true);
    copy.SetTexture(tilano::blocks::kDiffuseMap, &texture);
    RectangleF uv = texture.GetUVCoordinates();
    // A rectangle from top 0 to bottom 1 becomes one from 1 to 0. The quad is thus drawn upside
    // down, which puts the texture's first row first in the picture.
    std::swap(uv.top, uv.bottom);

    target.Bind(*m_device);
    m_device->ApplyViewport(m_device->GetViewport());
    // With blending on, a translucent texel would mix with what the target holds. Without it, all
    // four channels arrive as they are.
    m_device->SetBlendingEnabled(false);
    DrawFullscreenQuad(*m_device, copy, uv);
    // This has to happen before Unbind, while the target is still the framebuffer that is read.
    Picture picture = Read(m_device->GetViewport());
    target.Unbind(*m_device);
    return picture;
}

Picture GraphicsEngine::Read() {
    return Read(m_surface);
}

Picture GraphicsEngine::Read(const RectangleI& area) {
    // Draws that still wait in a batch would be missing from the pixels.
    m_device->FlushBatchedDraws();
    ExpectNoGLError();
    // Four bytes a pixel: the default surface of 64 by 48 takes 12288.
    std::vector<uint8_t> rows(sizeof(uint32_t) * area.Width() * area.Height());
    EXPECT_TRUE(m_device->ReadPixels(area, rows.data()));
    return {area.Width(), area.Height(), std::move(rows)};
}

Matrix4 GraphicsEngine::PixelsToClipSpace() const {
    const tilano::Camera& camera = *m_device->Get2DCamera();
    return camera.GetViewMatrix() * camera.GetProjectionMatrix();
}

void GraphicsEngine::RunRenderQueue() {
    m_renderQueue.ExecuteCurrentlyEnqueuedOperations();
}

}
