#pragma once

#include "material/BlendMode.h"
#include "material/BuiltInMaterials.h"
#include "material/Material.h"
#include "material/blocks/SelectorBlocks.h"
#include "material/blocks/VariableBlocks.h"
#include "scene/properties/PropertyBase.h"

#include <optional>

namespace morvik::tilano {

class GraphicsDevice;

struct MaterialPropertyMode {
    enum Enum : uint32_t {
        Own = 0,
        // A copy of a property that was just prepared for drawing. It is drawn as it is, without PreRender and
        // PostRender, and only the values that its variant uses are copied and compared.
        Shared = 1,
    };
};

// Binds a node to a material and holds the node's values for it, and the shader variant that those select.
// Blocks are named by the hash of their name (see BuiltInMaterials.h). A setter is false, and changes nothing,
// while no material is bound or when the material has no block of that name, kind and value type.
// Has no lock: it is changed and drawn on the render thread or under the host lock.
class MaterialProperty : public PropertyBase {
public:
    MaterialProperty();
    MaterialProperty(const MaterialProperty& source);
    MaterialProperty(const MaterialProperty& source, MaterialPropertyMode::Enum mode);
    MaterialProperty& operator=(const MaterialProperty& source);
    ~MaterialProperty() override;

    // Binds the material, with new values; one of the id that is bound already changes nothing. Null unbinds.
    bool SetMaterial(const Ref<Material>& material);

    // The same from the current library. 0 unbinds; so does an id that the library lacks, which is false.
    bool SetMaterial(uint32_t materialId);

    // Takes the source's material, values and blend mode.
    bool Set(const MaterialProperty& source, MaterialPropertyMode::Enum mode = MaterialPropertyMode::Own);

    // Destroys the values. Reset also forgets the material's id.
    void Fini();
    void Reset();

    // Whether a material is bound and the values exist.
    bool IsInitialized() const { return m_initialized; }
    Material* GetMaterial() const { return m_initialized ? m_material.get() : nullptr; }
    uint32_t GetMaterialID() const { return m_materialId; }
    MaterialPropertyMode::Enum GetMode() const { return m_mode; }

    void SetBlendMode(BlendMode::Enum mode);
    // An effect's mode, which takes the place of that one until it is reset with null.
    void OverrideBlendMode(std::optional<BlendMode::Enum> mode);
    BlendMode::Enum GetBlendMode() const { return m_blendOverride.value_or(m_blendMode); }
    BlendMode::Enum GetOwnBlendMode() const { return m_blendMode; }

    // Whether two nodes can share a draw: the same material and values. Vertices and blend modes may differ.
    bool operator==(const MaterialProperty& other) const;

    // ---- Values

    template <typename T>
    bool SetVertexParameter(uint32_t blockId, const T& value) {
        return SetValue<MaterialBlock_VertexGlobalVariable<T>>(blockId, value);
    }
    template <typename T>
    bool SetFragmentParameter(uint32_t blockId, const T& value) {
        return SetValue<MaterialBlock_FragmentGlobalVariable<T>>(blockId, value);
    }

    // The memory is read when the node draws. Offset and stride are in bytes; a stride of 0 means packed values.
    template <typename T>
    bool SetPerVertexAttribute(uint32_t blockId, const void* base, uint32_t offset = 0, uint32_t stride = 0) {
        return SetValue<MaterialBlock_PerVertexVariable<T>>(blockId, PerVertexSource{offset, stride, base});
    }
    template <typename T>
    bool SetPerVertexAttributeVBuffer(uint32_t blockId, uint32_t offset, uint32_t stride) {
        return SetPerVertexAttribute<T>(blockId, nullptr, offset, stride);
    }

    // Shares the packed elements, without a copy.
    template <typename T>
    bool SetArrayParameter(uint32_t blockId, const Binary& elements) {
        return SetValue<MaterialBlock_ArrayGlobalVariable<T>>(blockId, ArrayElements{elements});
    }

    // True also when the host vetoes the texture, and the slot keeps what it has.
    bool SetTexture(uint32_t blockId, const Ref<Texture>& texture);
    Texture* GetTexture(uint32_t blockId) const;

    // Whether the slot has a texture, or names one that the library lacks.
    bool HasTexture(uint32_t blockId) const;

    // Looks the slot's texture up in the current library again.
    bool ReloadTexture(uint32_t blockId);

    // The first texture in any slot whose Texture::GetIdentityHash is this one.
    Texture* FindTargetTexture(uint32_t identityHash) const;

    // ---- Values that select the variant

    // For a chooser of vectors.
    bool SetChoice(uint32_t blockId, ChooserChoices::Enum choice);
    bool SetEnabled(const MaterialSwitch& stage, bool enabled) { return SetChoice(stage, stage.ChoiceFor(enabled)); }

    bool SetBlenderAlgorithm(uint32_t blockId, BlenderAlgorithm::Enum algorithm);

    // For a bone transform of Vector3 or Vector4.
    bool SetBoneTransform(uint32_t blockId, BoneTransformConfig::Enum config);

    // ---- For code that works with the blocks themselves

    template <typename Block>
    Block* GetMaterialBlock(uint32_t blockId) const {
        return m_initialized ? m_material->FindBlock<Block>(blockId) : nullptr;
    }
    std::byte* GetInstanceHandle() { return m_instance.data(); }
    const std::byte* GetInstanceHandle() const { return m_instance.data(); }

    // ---- Drawing; see MaterialRenderScopeGL2

    // Makes the textures ready and selects the variant.
    void PreRender(GraphicsDevice& device);
    void PostRender(GraphicsDevice& device);

    // Selects the variant, unless one is selected.
    void EnsureConfig();

    // Null until then, and again after a change that may ask for another.
    MaterialConfig* GetConfig() const { return m_config.get(); }

    bool Load(Deserializer& in) override;
    bool Serialize(Serializer& out) override;
    bool Clone(const IPropertySerialize& source) override;
    void Emit(MemoryTracer* tracer) override;

private:
    friend class MaterialBlock;  // drops the variant

    template <typename Block, typename Value>
    bool SetValue(uint32_t blockId, const Value& value) {
        const Block* block = GetMaterialBlock<Block>(blockId);
        if (block) {
            *block->GetProperty(GetInstanceHandle()) = value;
        }
        return block;
    }

    void Init(MaterialPropertyMode::Enum mode, const MaterialProperty* source);
    void ApplyConfigUpdates();
    bool LoadBlockValues(Deserializer& in);

    // Those that count in this mode.
    const std::vector<MaterialBlock*>& GetInstanceBlocks() const;
    const std::vector<MaterialBlock*>& GetRenderBlocks() const;

    uint32_t m_materialId = 0;
    Ref<Material> m_material;
    Ref<MaterialConfig> m_config;
    bool m_initialized = false;
    BlendMode::Enum m_blendMode = BlendMode::Normal;
    std::optional<BlendMode::Enum> m_blendOverride;
    MaterialPropertyMode::Enum m_mode = MaterialPropertyMode::Own;
    std::vector<std::byte> m_instance;
};

}
