#pragma once

#include "gl2/graphics/policies/RenderObjectsGL2.h"
#include "gl2/graphics/policies/ShaderPolicyGL2.h"

namespace morvik::tilano {

// Draws a SpriteRenderObjectGL2: its texture or else its colour, under the node's overlay.
class ShaderPolicy_Sprite final : public ShaderPolicyGL2 {
public:
    ShaderPolicy_Sprite();

    bool Draw(GraphicsDevice& device, TransformNode* node, RenderObject* object) override;

private:
    void ConfigMaterial(const TransformNode& node, const SpriteRenderObjectGL2& sprite) const;

    size_t GetProgramIndex() const override;
    bool Compile(GLuint program) const override;
    void ConfigAttribute(const RenderItem& item) const override;
    bool ConfigSampler(const TextureGL2* texture) const override;

    SpriteTextureType::Enum m_textureType = SpriteTextureType::Normal;
    RenderOrder::Enum m_renderOrder = RenderOrder::BackToFront;
    // A premultiplied picture is overlaid as it is highlighted, but with a premultiplied colour.
    bool m_overlaysPremultiplied = false;
};

}
