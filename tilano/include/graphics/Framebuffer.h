#pragma once

#include "core/diagnostics/MemoryTracer.h"
#include "core/math/Color.h"
#include "core/memory/Referenced.h"
#include "graphics/TextureFormat.h"

namespace morvik::tilano {

class GraphicsDevice;
class Texture;

enum class FramebufferDepthOption {
    None = 0,
    DepthTexture = 1,
    Depth = 2,  // a buffer that all framebuffers of one size share; so is the stencil buffer
    DepthStencil = 3,
};

// A render target off the screen, with smaller copies of its picture as further levels. Made by the class name
// "Framebuffer", which only a graphics library registers. Render thread; it may be released on any.
class Framebuffer : public Referenced, public ITraceable {
public:
    struct InitParams {
        uint32_t width = 0;
        uint32_t height = 0;
        FramebufferDepthOption depthOption = FramebufferDepthOption::None;
        TextureFormat format = TextureFormat::NotSet;  // NotSet: no colour texture
    };

    // The level to draw from when `ratio` pixels of level 0 fall on one of the target.
    // Leaves in `ratio` what remains at that level: 1 at most.
    static unsigned GetMipLevelForPixelRatio(RealFloat& ratio);

    virtual bool Create(const InitParams& params) = 0;
    virtual void Destroy() = 0;

    // Makes a level the render target and its size the device's viewport, until Unbind. One framebuffer's binds
    // do not nest.
    virtual void Bind(GraphicsDevice& device, unsigned level = 0) = 0;
    virtual void Unbind(GraphicsDevice& device) = 0;
    bool IsBound() const { return m_bound; }
    void SetClearOnBind(bool clear) { m_clearOnBind = clear; }
    void SetClearColor(const Color& color) { m_clearColor = color; }

    uint32_t GetWidth() const { return m_params.width; }
    uint32_t GetHeight() const { return m_params.height; }
    // The number of levels.
    virtual unsigned GetMipmapSize() const = 0;
    // Null when there is none. The bottom row comes first, and the colours are premultiplied.
    virtual Texture* GetColorTexture(unsigned level = 0) const = 0;
    virtual Texture* GetDepthTexture() const = 0;
    // Whether the level exists and shows what was last drawn into level 0. None does when the device has ended.
    virtual bool IsMipReady(unsigned level) const = 0;

    void Emit(MemoryTracer* tracer) override;

protected:
    InitParams m_params;
    bool m_bound = false;
    bool m_clearOnBind = true;
    Color m_clearColor = Color::None;  // black where the format has no alpha
};

}
