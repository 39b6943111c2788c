/*
 * Declares the policy that paints masks in one colour, with a single program variant.
 */
#pragma once

#include "gl2/graphics/policies/RenderObjectsGL2.h"
#include "gl2/graphics/policies/ShaderPolicyGL2.h"

namespace morvik::tilano {

// Draws a MaskRenderObjectGL2, for which it needs no node.
class ShaderPolicy_Mask final : public ShaderPolicyGL2 {
public:
    ShaderPolicy_Mask();

    // The object must be a MaskRenderObjectGL2, since the cast is unchecked; the node is ignored.
    bool Draw(GraphicsDevice& device, TransformNode* node, RenderObject* object) override;

private:
    size_t GetProgramIndex() const override;
    bool Compile(GLuint program) const override;
    void ConfigAttribute(const RenderItem& item) const override;
    bool ConfigSampler(const TextureGL2* texture) const override;
};

}
