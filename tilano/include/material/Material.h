#pragma once

#include "content/Asset.h"
#include "material/MaterialConfig.h"
#include "material/blocks/TextureVariableBlock.h"

#include <span>
#include <vector>

namespace morvik::tilano {

class MaterialBlock_Blender;

// What a draw looks like: a graph of blocks that ends in the position of a vertex and the colour of a fragment.
// Connect the two roots, or Load, and Init; after that the graph is fixed. Nodes use it through a MaterialProperty.
// Has no lock: it is built and drawn with on the render thread or under the host lock.
class Material : public Asset<> {
public:
    static constexpr uint32_t s_ClassNameHash = NameHash("Material");

    // The blocks that a property tells whether colours are multiplied by their alpha. Any may be missing.
    struct PremultiplyBlocks {
        std::vector<const MaterialTextureSlot*> textures;  // those that give the colour
        const MaterialChooser* edge = nullptr;
        const MaterialChooser* opacity = nullptr;
        const MaterialChooser* layerBlend = nullptr;
        const MaterialChooser* alphaTexture = nullptr;  // lies behind the layer blend
        std::vector<const MaterialBlock_Blender*> blenders;
    };

    Material();
    ~Material() override;

    // Takes its own copies of the blocks behind the roots and gives each its places in config and instance bytes.
    // False, with a trace, when an input is not connected. A second call does nothing.
    virtual bool Init();

    // A built-in material is never saved, and stays in its library.
    void SetBuiltIn() { m_builtIn = true; }
    bool IsBuiltIn() const { return m_builtIn; }

    // Load ends with Init. A material that is in use keeps its graph.
    bool Save(Serializer& out) override;
    bool Load(Deserializer& in) override;
    void Emit(MemoryTracer* tracer) override;

    bool operator==(const Material& other) const;

    // Each block comes after those that feed it.
    const std::vector<MaterialBlock*>& GetBlocks() const { return m_blocks; }
    const std::vector<MaterialBlock*>& GetInstanceBlocks() const { return m_instanceBlocks; }
    const std::vector<MaterialBlock*>& GetRenderBlocks() const { return m_renderBlocks; }
    const PremultiplyBlocks& GetPremultiplyBlocks() const { return m_premultiplyBlocks; }
    size_t GetInstanceSize() const { return m_instanceSize; }

    // The indexed block of that id, if it is of exactly this neutral class.
    template <typename Block>
    Block* FindBlock(uint32_t id) const {
        return static_cast<Block*>(FindBlock(id, Block::s_ClassNameHash));
    }
    MaterialBlock* FindBlock(uint32_t id, uint32_t classHash) const;

    // The key of the variant that a node's values ask for: one word for each block that supplies one.
    // Valid until the next call.
    std::span<const uint32_t> GatherBlockConfig(const std::byte* instance);

    // The variant of that key, which is made at its first use and then kept.
    Ref<MaterialConfig> GetConfig(std::span<const uint32_t> key);

    Vector4MaterialInput Position_In{nullptr, "Position_In"};
    Vector4MaterialInput Color_In{nullptr, "Color_In"};

private:
    struct MaterialBlockNameLookupEntry {
        uint32_t id;
        uint32_t classHash;
        MaterialBlock* block;
    };
    struct CachedConfig {
        std::vector<uint32_t> key;
        Ref<MaterialConfig> config;
    };

    bool VisitInputPeersViaTree(const std::function<bool(MaterialBlock&)>& visitor);
    void CloneGraph(const std::vector<MaterialBlock*>& sources);
    void PushMaterialBlock(MaterialBlock& clone);
    void FindPremultiplyBlocks();
    Ref<MaterialConfig> CreateConfig(std::span<const uint32_t> key) const;

    bool m_initialized = false;
    bool m_builtIn = false;

    std::vector<std::byte> m_blockStorage;  // all blocks, back to back
    std::vector<MaterialBlock*> m_blocks;
    std::vector<MaterialBlock*> m_supplierBlocks;
    std::vector<MaterialBlock*> m_instanceBlocks;
    std::vector<MaterialBlock*> m_renderBlocks;
    std::vector<MaterialBlockNameLookupEntry> m_lookup;  // by rising id
    PremultiplyBlocks m_premultiplyBlocks;

    size_t m_configSize = 0;
    size_t m_instanceSize = sizeof(MaterialProperty*);
    std::vector<CachedConfig> m_configs;
    std::vector<uint32_t> m_gatheredKey;
};

}
