#pragma once

#include "gl2/graphics/GLName.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "graphics/Framebuffer.h"

#include "core/math/Rectangle.h"

#include <memory>
#include <vector>

namespace morvik::tilano {

class GraphicsDeviceGL2;
class MaterialProperty;

// A framebuffer whose levels are GL framebuffer objects, each with a texture of its own. Only level 0 has depth;
// the others are drawn from it on request. One that has outlived its device is made anew, empty, by the next Bind.
class FramebufferGL2 : public Framebuffer {
public:
    FramebufferGL2();
    ~FramebufferGL2() override;

    // The size after `level` halvings, which stop when either side has come down to 1.
    static SizeT<uint32_t> GetMipDimensions(unsigned level, uint32_t width, uint32_t height);

    bool Create(const InitParams& params) override;
    void Destroy() override;
    void Bind(GraphicsDevice& device, unsigned level = 0) override;
    void Unbind(GraphicsDevice& device) override;

    unsigned GetMipmapSize() const override { return m_levels.size(); }
    TextureGL2* GetColorTexture(unsigned level = 0) const override;
    TextureGL2* GetDepthTexture() const override;
    bool IsMipReady(unsigned level) const override;

    // Has the level drawn by the device's next ProcessPendingRendering.
    void EnqueMipGeneration(unsigned level);
    static void ProcessPendingMips(GraphicsDeviceGL2& device);
    // For a device that ends.
    static void ClearPendingMips();
    void CreateMip(GraphicsDeviceGL2& device, unsigned level);

    // Reads a part of level 0 back, the bottom row first; all of it for a rectangle of zeros. Null on failure.
    Ref<Texture> CreateTexture(GraphicsDeviceGL2& device, const RectangleI& rectangle);

    void Emit(MemoryTracer* tracer) override;

private:
    struct FramebufferMipLevel {
        Ref<TextureGL2> color;  // null without a colour format
        GLName framebuffer;
        bool pending = true;  // its picture is out of date
    };

    bool AllocateMipLevel(unsigned level);
    bool AttachColor(unsigned level);
    bool AttachDepth();
    GLbitfield GetBufferBits() const;
    RectangleI GetArea(unsigned level) const;

    std::vector<FramebufferMipLevel> m_levels;
    Ref<TextureGL2> m_depthTexture;
    GLName m_depthBuffer;    // borrowed from the device's DepthBufferManager, like the stencil buffer
    GLName m_stencilBuffer;  // the same renderbuffer where depth and stencil are packed
    std::unique_ptr<MaterialProperty> m_mipProperty;  // made with the first lower level

    // What Unbind goes back to.
    RectangleI m_savedViewport;
    GLuint m_savedBinding = 0;
};

}
