/*
 * Writes the graph of a material to a serializer and rebuilds it from a deserializer. Saving puts
 * down the blocks in the order the material lists them and then the two roots. Loading runs in the
 * same order through a GraphReader, whose map from id to block grows with each block read and
 * resolves the peers of later blocks and of the roots. Most failures leave a trace and stop the
 * load.
 */
#include "material/StoredGraph.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"
#include "core/diagnostics/Trace.h"
#include "material/Material.h"

#include <algorithm>
#include <unordered_map>

namespace morvik::tilano {
namespace {

// Graphs are walked by recursion, so a file must not make one of any depth. The built-in ones have some 200 blocks.
constexpr uint32_t kMostBlocks = 2048;

// Both pointers are used unchecked, so the input must be connected.
bool SavePeer(const MaterialInput& input, Serializer& out) {
    return out.Write("PeerID", input.GetPeerParent()->GetId()) &&
           out.Write("PeerOutputID", input.GetPeerOutput()->GetId());
}

// The inputs are nested in the element of their block, where ReadBlock looks for them.
bool SaveBlock(const MaterialBlock& block, Serializer& out) {
    const auto saveInput = [&](const MaterialInput* input) {
        return out.WriteElement("MaterialInput",
                                [&] { return out.Write("InputID", input->GetId()) && SavePeer(*input, out); });
    };
    return out.WriteElement("MaterialBlock", block.GetSerializeType(),
                            [&] { return block.Save(out) && std::ranges::all_of(block.GetInputs(), saveInput); });
}

class GraphReader {
public:
    explicit GraphReader(Deserializer& in) : m_in(in) {}

    bool ReadBlocks() {
        // Checked before anything is created: 2048 blocks pass, 2049 do not. As peers come from
        // earlier blocks, the count also bounds the length of a chain.
        if (m_in.GetNodeCount("MaterialBlock") > kMostBlocks) {
            return Fail("Material::Load - More than %u blocks\n", kMostBlocks);
        }
        return m_in.ForEachNode("MaterialBlock", [this] { return ReadBlock(); });
    }

    bool ReadRoot(MaterialInput& root, const char* name) {
        const auto element = m_in.Enter(NameHash(name));
        MaterialOutput* peer = element ? ReadPeer() : nullptr;
        // A missing peer clears the root instead of leaving an old connection in place.
        root.UnsafeConnect(peer);
        return peer || Fail("Material::Load - Can't find peer block for %s\n", name);
    }

private:
    bool ReadBlock() {
        if (uint32_t classHash = 0; !m_in.Read("Type", classHash)) {
            return Fail("Material::Load - A block has no type\n");
        }
        const Ref<MaterialBlock> block = m_in.CreateObject<MaterialBlock>();
        if (!block || !block->Load(m_in)) {
            // Skipping is no failure here. An input or root that names the skipped block fails
            // later, because ReadPeer does not find its id.
            return true;
        }
        if (!m_in.ForEachNode("MaterialInput", [&] { return ReadInput(*block); })) {
            return false;
        }
        // Entered only after its inputs are read, so a block cannot feed itself. If block 2 names
        // block 1, the file must hold 1 first; the other way round, the lookup fails.
        return m_blocks.emplace(block->GetId(), block).second ||
               Fail("Material::Load - Duplicate block IDs exist in this material\n");
    }

    bool ReadInput(const MaterialBlock& block) {
        uint32_t inputId = 0;
        MaterialInput* input = m_in.Read("InputID", inputId) ? block.GetInput(inputId) : nullptr;
        if (!input) {
            return Fail("Material::Load - Block %s has no input %d\n", block.GetName(), inputId);
        }
        input->UnsafeConnect(ReadPeer());
        // One test covers unreadable ids, a block not read so far and an output that the block
        // lacks.
        return input->GetPeerOutput() || Fail("Material::Load - Can't find peer block for input %d\n", inputId);
    }

    // Only a block that was read before can be a peer, so no file makes a cycle.
    MaterialOutput* ReadPeer() const {
        uint32_t blockId = 0;
        uint32_t outputId = 0;
        if (!m_in.Read("PeerID", blockId) || !m_in.Read("PeerOutputID", outputId)) {
            return nullptr;
        }
        const auto peer = m_blocks.find(blockId);
        return peer == m_blocks.end() ? nullptr : peer->second->GetOutput(outputId);
    }

    static bool Fail(const char* format, const auto&... arguments) {
        Debug::Trace(TraceLevel::Error, format, arguments...);
        return false;
    }

    Deserializer& m_in;
    std::unordered_map<uint32_t, Ref<MaterialBlock>> m_blocks;
};

}

bool SaveGraph(const Material& material, Serializer& out) {
    const auto saveRoot = [&](const MaterialInput& root) {
        // ReadRoot enters the element by the hash of the root's name, so the id of a root has to
        // equal that hash.
        return out.WriteElement(root.GetId(), [&] { return SavePeer(root, out); });
    };
    return std::ranges::all_of(material.GetBlocks(),
                               [&](const MaterialBlock* block) { return SaveBlock(*block, out); }) &&
           saveRoot(material.Position_In) && saveRoot(material.Color_In);
}

// A failure can leave the material half connected: if Color_In has no peer, Position_In is already
// set.
bool LoadGraph(Material& material, Deserializer& in) {
    GraphReader reader(in);
    return reader.ReadBlocks() && reader.ReadRoot(material.Position_In, "Position_In") &&
           reader.ReadRoot(material.Color_In, "Color_In");
}

}
