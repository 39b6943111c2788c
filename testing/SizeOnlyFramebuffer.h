#pragma once

#include "graphics/Framebuffer.h"

namespace morvik::test {

// A framebuffer for tests without GL: it has a size and no pixels, and refuses a width of 0.
class SizeOnlyFramebuffer : public tilano::Framebuffer {
public:
    bool Create(const InitParams& params) override {
        m_params = params;
        return params.width > 0;
    }
    void Destroy() override {}
    void Bind(tilano::GraphicsDevice&, unsigned) override {}
    void Unbind(tilano::GraphicsDevice&) override {}
    unsigned GetMipmapSize() const override { return 1; }
    tilano::Texture* GetColorTexture(unsigned) const override { return nullptr; }
    tilano::Texture* GetDepthTexture() const override { return nullptr; }
    bool IsMipReady(unsigned) const override { return true; }
};

}
