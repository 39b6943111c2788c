#pragma once

#include "graphics/TextureFormat.h"
#include "material/blocks/SelectorBlocks.h"
#include "material/blocks/VariableBlocks.h"

namespace morvik::tilano {

// What a node has put into a texture slot. The id is what is saved, the texture what is drawn.
struct TextureSlotValue {
    TextureSlotValue();
    TextureSlotValue(const TextureSlotValue&);
    TextureSlotValue& operator=(const TextureSlotValue&);
    ~TextureSlotValue();

    bool operator==(const TextureSlotValue& other) const;

    uint32_t textureId = 0;
    Ref<Texture> texture;

    // Whether colours are to be divided by their alpha where the texture has them multiplied by it. It follows from the
    // node's variant, so it is neither compared nor saved.
    bool straightened = false;
};

// A named texture slot of a material.
template <>
class MaterialBlock_FragmentGlobalVariable<Texture>
    : public MaterialBlockT<MaterialBlock_FragmentGlobalVariable<Texture>,
                            MaterialBlockWithInstance<TextureSlotValue>> {
public:
    static constexpr BlockClassName Name() { return {"FragmentGlobalVariable", "Texture", "Texture"}; }

    // Does nothing when the host vetoes it.
    void SetTexture(std::byte* instance, const Ref<Texture>& texture) const;

    // Looks the texture up in the current library again. False when one is wanted and none is found.
    bool ReloadTexture(std::byte* instance) const;

    void SetStraightened(std::byte* instance, bool straightened) const;

    // While the graph is built: the coordinates at which to sample the slot so that a texture's own transform is
    // heeded.
    Vector2MaterialOutput& TransformUV(Vector2MaterialOutput& uv);

    // Whether the variant gets colours from the slot that are multiplied by their alpha.
    virtual bool IsPremultiplied(const std::byte* /*config*/) const { return false; }

    bool Save(Serializer& out) const override;
    bool Load(Deserializer& in) override;
    void PostInit(const Material& material) override;
    void Disconnect() override;
    bool SaveInstance(const std::byte* instance, Serializer& out) const override;
    bool LoadInstance(std::byte* instance, Deserializer& in) const override;
    void EmitInstance(MemoryTracer* tracer, const std::byte* instance) const override;

    bool OverrideWrapMode = false;  // whether these two modes replace the texture's own
    TextureWrapMode WrapModeU = TextureWrapMode::Clamp;
    TextureWrapMode WrapModeV = TextureWrapMode::Clamp;

    SamplerMaterialOutput Variable_Out{this, "Variable_Out"};

protected:
    // Sends the slot's coordinates through the matrix; null or the identity leaves the product out of the shader.
    void SetUVTransform(std::byte* instance, const Matrix3* transform) const;

private:
    using TransformUniform = MaterialBlock_VertexGlobalVariable<Matrix3>;
    using TransformEnabler = MaterialBlock_Chooser<Vector2>;

    // Blocks of the slot's own graph, so a copy of the slot does not take them over: it finds its own by their names.
    struct UVTransformBlocks {
        UVTransformBlocks& operator=(const UVTransformBlocks&) { return *this; }

        Ref<TransformUniform> uniform;
        std::vector<Ref<TransformEnabler>> enablers;  // one for each use of the slot
    };

    String UniformName() const;
    String EnablerName(size_t use) const;

    UVTransformBlocks m_uvTransform;
};

using MaterialTextureSlot = MaterialBlock_FragmentGlobalVariable<Texture>;

}
