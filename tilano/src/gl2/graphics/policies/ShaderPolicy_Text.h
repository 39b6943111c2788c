#pragma once

#include "gl2/graphics/policies/RenderObjectsGL2.h"
#include "gl2/graphics/policies/ShaderPolicyGL2.h"

namespace morvik::tilano {

// Draws a TextRenderObjectGL2: its shadow, its glyphs, the lines under and through them, and last its images.
class ShaderPolicy_Text final : public ShaderPolicyGL2 {
public:
    ShaderPolicy_Text();

    bool Draw(GraphicsDevice& device, TransformNode* node, RenderObject* object) override;

private:
    enum Layer { Glyphs, Shadow, Images, Lines };  // each has a way of its own to colour a fragment
    using Items = std::span<const Ref<RenderItem>>;

    bool DrawLayer(GraphicsDeviceGL2& device, const TransformNode& node, const TextRenderObject& text, Layer layer,
                   Items items);
    void ConfigMaterial(const TransformNode& node, const TextRenderObject& text) const;
    bool HasPositionOffset() const { return m_layer == Shadow; }

    size_t GetProgramIndex() const override;
    bool Compile(GLuint program) const override;
    void ConfigAttribute(const RenderItem& item) const override;
    bool ConfigSampler(const TextureGL2* texture) const override;

    Layer m_layer = Glyphs;
    bool m_hasPremultipliedImage = false;
    RenderOrder::Enum m_renderOrder = RenderOrder::BackToFront;
};

}
