#pragma once

#include "core/threads/dispatch/QueueDispatcher.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "testing/Picture.h"
#include "testing/engine/TestHost.h"

#include <functional>
#include <memory>

namespace morvik::test {

// Runs the engine with its GLES2 classes and a device on a small off-screen surface, for as long as it lives.
// The thread that makes it is the render thread. Make it the first member of a fixture, after a SettingsFile.
// A GL error fails the test: at the next picture, or at the end.
class GraphicsEngine {
public:
    explicit GraphicsEngine(int width = 64, int height = 48,
                            tilano::DeviceFormat format = tilano::DeviceFormat::RGBA8888, String cacheFolder = {});
    ~GraphicsEngine();
    GraphicsEngine(const GraphicsEngine&) = delete;
    GraphicsEngine& operator=(const GraphicsEngine&) = delete;

    tilano::GraphicsDeviceGL2& Device() { return *m_device; }
    TestHost& Host() { return m_host; }

    // Clears, with the device's clear colour, and lets `draw` paint: blending is on and the viewport is the surface.
    Picture Draw(const std::function<void()>& draw);
    // One frame as a host makes it: update by `dt` seconds, pending rendering, the scene, then the render queue.
    Picture DrawFrame(tilano::Timeline& scene, RealFloat dt = 0);
    // What a texture shows, through its UV transform: at its own size, its first row on top, alpha included.
    Picture DrawTexture(tilano::Texture& texture);
    // The surface as it is.
    Picture Read();

    // From the surface's pixels to clip space, through the 2D camera.
    Matrix4 PixelsToClipSpace() const;

    // Does what other threads have queued for the render thread.
    void RunRenderQueue();

    // The engine, and all that the test holds, live on without a device and into the next.
    void StopDevice();
    void StartDevice();
    void RestartDevice();

private:
    Picture Read(const RectangleI& area);

    const RectangleI m_surface;
    const tilano::DeviceFormat m_format;
    const String m_cacheFolder;
    QueueDispatcher m_renderQueue;
    TestHost m_host;
    std::unique_ptr<tilano::GraphicsDeviceGL2> m_device;
};

}
