#pragma once

#include "gl2/material/blocks/BlockWriterGL2.h"
#include "material/blocks/TextureVariableBlock.h"

namespace morvik::tilano {

// The kind of texture in a slot, as the bits of the slot's word in the key. Each kind is drawn by a program of its own.
struct TextureSamplerConfig {
    enum Enum : uint32_t {
        NoTexture = 0x02,
        Premultiplied = 0x04,
        SeparateAlpha = 0x08,
        External = 0x10,
        Straightened = 0x20,  // in the place of Premultiplied: the sampler divides by alpha
    };
};

uint32_t GetTextureSamplerConfig(Texture* texture);

// What a texture slot needs on GLES2 beyond the frame of every block: the texture that it holds selects the variant,
// and is made ready before each draw.
class TextureSlotGL2 : public MaterialTextureSlot {
public:
    bool SuppliesBlockConfig() const override { return true; }
    uint32_t GatherBlockConfig(const std::byte* instance) const override;
    bool IsPremultiplied(const std::byte* config) const override;

    bool NeedsRenderCallbacks() const override { return true; }
    void PreRender(std::byte* instance, const std::byte* config) const override;
    void PostRender(std::byte* instance) const override;
};

void WriteGLSL(const TextureSlotGL2& block, BlockWriterGL2& out);
void BindToProgram(const TextureSlotGL2& block, const std::byte* instance, VariableConfigGL2& record,
                   ShaderProgramGL2& program);

}
