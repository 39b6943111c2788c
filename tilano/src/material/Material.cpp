/*
 * Turns a connected graph of blocks into a material with its own packed copy, and hands out
 * variants of it. Init walks the graph from the position and colour inputs, clones the blocks into
 * one buffer and gives each its offsets in config and instance memory. Later, GatherBlockConfig
 * reads a key from a property's instance memory, and GetConfig finds or builds the variant for
 * that key. Both Save and Load go through Init, so what they handle is the finished copy.
 */
#include "material/Material.h"

#include "core/diagnostics/Trace.h"
#include "core/math/RoundUp.h"
#include "material/BuiltInMaterials.h"
#include "material/StoredGraph.h"
#include "material/blocks/ColorBlocks.h"

#include <algorithm>
#include <atomic>
#include <unordered_map>

namespace morvik::tilano {
namespace {

// Applied to sizes, so that a record placed right behind another is aligned too. With an alignment
// of 16, for example, 20 bytes would take up 32.
size_t Aligned(size_t size) {
    return RoundUp(size, MaterialBlock::kRecordAlignment);
}

// Whether it is a texture slot, and not one that is looked up for a depth, a curve or a coverage. Whether the texture
// of such a slot is premultiplied says nothing of the colour that is drawn.
bool GivesColor(const MaterialBlock& block) {
    using namespace blocks;
    constexpr uint32_t lookUps[] = {kShadowMap, kCurveMap, kDistribution, kAlphaMap, kAlphaTextureMap};
    return block.IsType(MaterialTextureSlot::s_ClassNameHash) && std::ranges::count(lookUps, block.GetId()) == 0;
}

// Counted for the whole process, because several materials may be made of the same blocks.
uint64_t NextVisitStamp() {
    static std::atomic<uint64_t> stamp = 0;
    return ++stamp;
}

}

Material::Material() : Asset("Material") {}

// The blocks lie in one piece of memory, so none may refer to another by the time the first is destroyed.
Material::~Material() {
    // The blocks constructed their parts of the config bytes, so they must undo that while they
    // still exist.
    for (const CachedConfig& cached : m_configs) {
        for (const MaterialBlock* block : m_blocks) {
            block->ConfigDtor(cached.config->GetBytes());
        }
    }
    // After Init the material's own inputs point into the block storage, and as members they are
    // destroyed after the blocks.
    Position_In.UnsafeConnect(nullptr);
    Color_In.UnsafeConnect(nullptr);
    for (MaterialBlock* block : m_blocks) {
        block->Disconnect();
    }
    for (MaterialBlock* block : m_blocks) {
        std::destroy_at(block);
    }
}

// May be repeated: once it has succeeded it returns at once. If an input is unconnected it fails
// before anything is cloned, so it can be tried again when the graph is complete.
bool Material::Init() {
    if (m_initialized) {
        return true;
    }
    std::vector<MaterialBlock*> sources;
    const auto collect = [&](MaterialBlock& block) {
        sources.push_back(&block);
        return true;
    };
    if (!VisitInputPeersViaTree(collect)) {
        Debug::Trace(TraceLevel::Error, "Material::Init - An input of material %u is not connected\n", GetID());
        return false;
    }
    CloneGraph(sources);
    // FindBlock searches by bisection, and FindPremultiplyBlocks already relies on it, so the sort
    // must come first.
    std::ranges::sort(m_lookup, {}, &MaterialBlockNameLookupEntry::id);
    FindPremultiplyBlocks();
    // Set before PostInit, because the blocks receive the material there and must find it
    // initialized.
    m_initialized = true;
    for (MaterialBlock* block : m_blocks) {
        block->PostInit(*this);
    }
    return true;
}

bool Material::VisitInputPeersViaTree(const std::function<bool(MaterialBlock&)>& visitor) {
    // Both roots share one stamp, so that a block feeding position as well as colour can be
    // recognised when it is reached again.
    const uint64_t stamp = NextVisitStamp();
    const auto visitFrom = [&](const MaterialInput& root) {
        return root.GetPeerParent() && root.GetPeerParent()->VisitInputPeers(visitor, stamp);
    };
    return visitFrom(Position_In) && visitFrom(Color_In);
}

// Each source comes after those that feed it.
void Material::CloneGraph(const std::vector<MaterialBlock*>& sources) {
    size_t storageSize = 0;
    for (const MaterialBlock* source : sources) {
        storageSize += Aligned(source->SizeOf());
    }
    // Sized once, before the first clone: the clones and their connections are pointers into this
    // buffer, and growing it later would move them.
    m_blockStorage.resize(storageSize);

    std::unordered_map<const MaterialBlock*, MaterialBlock*> clones;
    const auto clonedPeerOf = [&](const MaterialInput& input) {
        // Takes the output of the same index on the peer's clone. The peer must have been cloned
        // already, which the order of the sources ensures; otherwise the map would yield a null
        // block.
        return clones[input.GetPeerParent()]->GetOutputs()[input.GetPeerOutput()->GetIndex()];
    };
    std::byte* place = m_blockStorage.data();
    for (const MaterialBlock* source : sources) {
        MaterialBlock* clone = source->Clone(place);
        place += Aligned(source->SizeOf());
        clones[source] = clone;
        PushMaterialBlock(*clone);
        for (size_t i = 0; i < source->GetInputs().size(); ++i) {
            clone->GetInputs()[i]->UnsafeConnect(clonedPeerOf(*source->GetInputs()[i]));
        }
    }
    // Up to here these inputs still point at the source graph, which is how the right clones are
    // found.
    Position_In.UnsafeConnect(clonedPeerOf(Position_In));
    Color_In.UnsafeConnect(clonedPeerOf(Color_In));
}

void Material::PushMaterialBlock(MaterialBlock& clone) {
    clone.AddRef();  // never released: the block must not delete itself
    // The totals so far are the offsets of this block. If m_configSize is 64 and the block needs
    // 32 aligned bytes, it gets 64 and the next block 96.
    clone.SetOffsets(m_configSize, m_instanceSize);
    m_configSize += Aligned(clone.SizeOfConfig());
    m_instanceSize += Aligned(clone.SizeOfInstance());

    m_blocks.push_back(&clone);
    if (clone.SuppliesBlockConfig()) {
        m_supplierBlocks.push_back(&clone);
    }
    if (clone.HasInstance()) {
        m_instanceBlocks.push_back(&clone);
    }
    if (clone.NeedsRenderCallbacks()) {
        m_renderBlocks.push_back(&clone);
    }
    if (clone.IsIndexed()) {
        m_lookup.push_back({clone.GetId(), clone.GetSerializeType(), &clone});
    }
}

void Material::FindPremultiplyBlocks() {
    // A stage that the graph does not contain leaves a null here, which users of the result have
    // to check.
    const auto find = [this](const MaterialSwitch& stage) { return FindBlock<MaterialBlock_Chooser<Vector4>>(stage); };
    m_premultiplyBlocks.edge = find(switches::kEdgePremultiply);
    m_premultiplyBlocks.opacity = find(switches::kOpacityPremultiply);
    m_premultiplyBlocks.layerBlend = find(switches::kLayerBlendPremultiply);
    m_premultiplyBlocks.alphaTexture = find(switches::kAlphaTexturePremultiply);
    for (const MaterialBlock* block : m_instanceBlocks) {
        if (GivesColor(*block)) {
            m_premultiplyBlocks.textures.push_back(static_cast<const MaterialTextureSlot*>(block));
        }
        if (block->IsType(MaterialBlock_Blender::s_ClassNameHash)) {
            m_premultiplyBlocks.blenders.push_back(static_cast<const MaterialBlock_Blender*>(block));
        }
    }
}

// Works only after Init has sorted the table. An id whose entry is of another class gives null.
MaterialBlock* Material::FindBlock(uint32_t id, uint32_t classHash) const {
    const auto entry = std::ranges::lower_bound(m_lookup, id, {}, &MaterialBlockNameLookupEntry::id);
    return entry != m_lookup.end() && entry->id == id && entry->classHash == classHash ? entry->block : nullptr;
}

// Makes one word per supplier block, in block order. The span views a buffer that the next call
// overwrites, so a key that is to last must be copied, as GetConfig does.
std::span<const uint32_t> Material::GatherBlockConfig(const std::byte* instance) {
    m_gatheredKey.clear();
    for (const MaterialBlock* block : m_supplierBlocks) {
        m_gatheredKey.push_back(block->GatherBlockConfig(instance));
    }
    return m_gatheredKey;
}

// Equal keys get the same object, so two variants of a material can be compared by pointer.
Ref<MaterialConfig> Material::GetConfig(std::span<const uint32_t> key) {
    for (const CachedConfig& cached : m_configs) {
        if (std::ranges::equal(cached.key, key)) {
            return cached.config;
        }
    }
    m_configs.push_back({{key.begin(), key.end()}, CreateConfig(key)});
    return m_configs.back().config;
}

Ref<MaterialConfig> Material::CreateConfig(std::span<const uint32_t> key) const {
    const auto config = ClassFactory::Instance().Create<MaterialConfig>(MaterialConfig::s_ClassNameHash);
    config->m_bytes.resize(m_configSize);
    std::byte* bytes = config->GetBytes();

    auto word = key.begin();
    for (const MaterialBlock* block : m_blocks) {
        // Suppliers take the next word of the key and other blocks get 0. Both lists were filled
        // in the same order, so the words match: with suppliers first and third among three
        // blocks, the key {5, 2} gives 5, 0 and 2. If the key is too short, the remaining
        // suppliers get 0.
        block->ConfigCtor(bytes, block->SuppliesBlockConfig() && word != key.end() ? *word++ : 0);
    }
    // Needs the config of every block to be constructed. Blocks that are not enabled after these
    // two calls are left out of the variant's lists below.
    Position_In.GetPeerParent()->SetEnabledFlags(bytes);
    Color_In.GetPeerParent()->SetEnabledFlags(bytes);

    for (MaterialBlock* block : m_blocks) {
        if (!block->GetConfig(bytes).enabled) {
            continue;
        }
        if (block->HasInstance()) {
            config->m_instanceBlocks.push_back(block);
        }
        if (block->NeedsRenderCallbacks()) {
            config->m_renderBlocks.push_back(block);
        }
        config->m_needsStraightColor |= block->NeedsStraightColor();
    }
    // One premultiplied texture is enough, but only among the slots that this variant enables: a
    // texture in an unused branch has no say.
    config->m_premultiplied = std::ranges::any_of(m_premultiplyBlocks.textures, [&](const MaterialTextureSlot* slot) {
        return slot->GetConfig(bytes).enabled && slot->IsPremultiplied(bytes);
    });
    return config;
}

bool Material::Save(Serializer& out) {
    // Built-in materials are created by code in each run, so writing nothing counts as success.
    if (m_builtIn) {
        return true;
    }
    return Init() && out.WriteElement("Material", s_ClassNameHash,
                                      [&] { return m_properties.Save(out) && SaveGraph(*this, out); });
}

bool Material::Load(Deserializer& in) {
    // An initialized material stays as it is, and nothing is read from the stream.
    if (m_initialized) {
        return true;
    }
    if (!m_properties.Load(in) || !LoadGraph(*this, in)) {
        return false;
    }
    if (!Init()) {
        Debug::Trace(TraceLevel::Error, "Material::Load - Init failure\n");
        return false;
    }
    return true;
}

bool Material::operator==(const Material& other) const {
    return GetID() == other.GetID() &&
           std::ranges::equal(m_blocks, other.m_blocks, [](const auto* a, const auto* b) { return *a == *b; });
}

void Material::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"Material");
    // Counts the entries in use, not the capacity reserved. The blocks themselves are reported one
    // by one below.
    const size_t listed = m_blocks.size() + m_supplierBlocks.size() + m_instanceBlocks.size() + m_renderBlocks.size();
    const size_t tables = listed * sizeof(MaterialBlock*) + std::span(m_lookup).size_bytes();
    tracer->EmitAllocation(sizeof *this + tables, MemoryType::Material);
    for (MaterialBlock* block : m_blocks) {
        block->Emit(tracer);
    }
    for (const auto& [key, config] : m_configs) {
        tracer->EmitAllocation(std::span(key).size_bytes(), MemoryType::Material);
        config->Emit(tracer);
        for (const MaterialBlock* block : m_blocks) {
            block->EmitConfig(tracer, config->GetBytes());
        }
    }
    Asset::Emit(tracer);
}

}
