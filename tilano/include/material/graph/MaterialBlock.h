#pragma once

#include "core/diagnostics/MemoryTracer.h"
#include "core/memory/Referenced.h"
#include "core/text/NameHash.h"
#include "core/text/StringEncoded.h"
#include "material/graph/MaterialPorts.h"

#include <cstddef>
#include <functional>
#include <new>
#include <vector>

namespace morvik::tilano {

class Deserializer;
class Material;
class MaterialProperty;
class Serializer;

// What a graphics back end adds to a block.
class IMaterialBlockImpl {
protected:
    ~IMaterialBlockImpl() = default;
};

// One operation in the graph of a material. A block holds only its settings and its ports, so that one material serves
// any number of nodes and shader variants. What differs between those lies in two areas of bytes, in which the material
// gives each block a place:
//  - the instance bytes of a MaterialProperty hold one node's values, after a pointer to that property;
//  - the config bytes of a MaterialConfig hold one shader variant's records.
// The records there are real objects, which only their block constructs, copies and destroys.
// Block classes derive from MaterialBlockT, which supplies their identity and their copying.
class MaterialBlock : public Referenced, public ITraceable {
public:
    // The block's record in the config bytes; back ends extend it.
    struct Config {
        explicit Config(uint32_t key) : key(key) {}
        virtual ~Config() = default;

        uint32_t key;          // the block's word in the key of the variant
        bool enabled = false;  // whether the variant uses the block
    };

    static constexpr uint32_t s_ClassNameHash = NameHash("MaterialBlock");
    static constexpr size_t kRecordAlignment = 8;

    MaterialBlock() = default;
    MaterialBlock(const MaterialBlock&) = delete;

    // The name is unique in a material and prefixes whatever the block declares in a shader. The id is its hash.
    void SetName(const String& name);
    const String& GetName() const { return m_name; }
    uint32_t GetId() const { return m_id; }

    // Whether a node's values for this block are saved with the node.
    void SetPersistent(bool persistent) { m_persistent = persistent; }
    bool IsPersistent() const { return m_persistent; }

    // Whether what the block does is wrong for a colour that is multiplied by its alpha. A variant that uses the block
    // has its textures read as straight colours. Not saved.
    void SetNeedsStraightColor(bool needed) { m_needsStraightColor = needed; }
    bool NeedsStraightColor() const { return m_needsStraightColor; }

    virtual uint32_t GetType() const = 0;
    virtual uint32_t GetSerializeType() const = 0;  // never that of a back end's class
    virtual bool IsType(uint32_t classHash) const { return classHash == s_ClassNameHash; }
    virtual String ClassName() const = 0;
    virtual String GetDescription() const { return {}; }

    // A copy with the same settings and unconnected ports: on the heap, or in SizeOf() bytes at `memory`.
    virtual MaterialBlock* Clone() const = 0;
    virtual MaterialBlock* Clone(void* memory) const = 0;
    virtual size_t SizeOf() const = 0;

    // Same class, name and settings.
    virtual bool operator==(const MaterialBlock& other) const;

    virtual bool Save(Serializer& out) const;
    virtual bool Load(Deserializer& in);
    void Emit(MemoryTracer* tracer) override;

    // Null in the neutral classes.
    virtual const IMaterialBlockImpl* GetImpl() const { return nullptr; }

    // ---- The graph

    const std::vector<MaterialInput*>& GetInputs() const { return m_inputs; }
    const std::vector<MaterialOutput*>& GetOutputs() const { return m_outputs; }
    MaterialInput* GetInput(uint32_t portId) const;
    MaterialOutput* GetOutput(uint32_t portId) const;

    // Visits the blocks that feed this one, then this one; each only once for a stamp.
    // False as soon as the visitor says so or an input is not connected.
    bool VisitInputPeers(const std::function<bool(MaterialBlock&)>& visitor, uint64_t stamp);

    // For the material that owns the block: gives it its places, tells it that all blocks have theirs,
    // and makes it let go of all other blocks.
    void SetOffsets(size_t configOffset, size_t instanceOffset);
    virtual void PostInit(const Material&) {}
    virtual void Disconnect();

    // ---- One node's values

    virtual bool HasInstance() const { return false; }
    virtual bool IsIndexed() const { return false; }  // whether nodes can find the block by its id
    virtual size_t SizeOfInstance() const { return 0; }
    virtual void InstanceCtor(std::byte* /*instance*/) const {}
    virtual void InstanceDtor(std::byte* /*instance*/) const {}
    virtual void CloneInstance(std::byte* /*unconstructed*/, const std::byte* /*source*/) const {}
    virtual void CopyInstance(std::byte* /*target*/, const std::byte* /*source*/) const {}
    virtual bool CompareInstance(const std::byte* /*a*/, const std::byte* /*b*/) const { return true; }
    virtual bool SaveInstance(const std::byte* /*instance*/, Serializer&) const { return true; }
    virtual bool LoadInstance(std::byte* /*instance*/, Deserializer&) const { return true; }
    virtual void EmitInstance(MemoryTracer*, const std::byte* /*instance*/) const {}

    // Around each draw. `config` is that of the previous draw, or null.
    virtual bool NeedsRenderCallbacks() const { return false; }
    virtual void PreRender(std::byte* /*instance*/, const std::byte* /*config*/) const {}
    virtual void PostRender(std::byte* /*instance*/) const {}

    // ---- One shader variant

    virtual bool SuppliesBlockConfig() const { return false; }
    virtual uint32_t GatherBlockConfig(const std::byte* /*instance*/) const { return 0; }  // its word of the key
    virtual size_t SizeOfConfig() const { return sizeof(Config); }
    virtual void ConfigCtor(std::byte* config, uint32_t key) const { new (ConfigPlace(config)) Config(key); }
    void ConfigDtor(std::byte* config) const { GetConfig(config).~Config(); }
    virtual void EmitConfig(MemoryTracer*, const std::byte* /*config*/) const {}

    Config& GetConfig(std::byte* config) const { return *std::launder(static_cast<Config*>(ConfigPlace(config))); }
    const Config& GetConfig(const std::byte* config) const { return GetConfig(const_cast<std::byte*>(config)); }

    // Marks this block, and those that it reads in this variant, as used.
    void SetEnabledFlags(std::byte* config) const;
    // Marks this block, and all that feed it in any variant, as unused.
    void ClearEnabledFlags(std::byte* config) const;

    // A value that goes into the key has changed: the node selects its variant anew, unless that does not use the
    // block.
    void BlockConfigChanged(std::byte* instance) const;

protected:
    // Copies what is the block's own, and leaves out its connections.
    MaterialBlock& operator=(const MaterialBlock& other);

    // Whether the variant in which the block has this key reads the input.
    virtual bool UsesInput(const MaterialInput&, uint32_t /*key*/) const { return true; }

    static MaterialProperty& GetOwner(std::byte* instance);
    void* ConfigPlace(std::byte* config) const { return config + m_configOffset; }
    void* InstancePlace(std::byte* instance) const { return instance + m_instanceOffset; }

private:
    friend class MaterialInput;
    friend class MaterialOutput;

    String m_name;
    uint32_t m_id = 0;
    bool m_persistent = false;
    bool m_needsStraightColor = false;
    std::vector<MaterialInput*> m_inputs;
    std::vector<MaterialOutput*> m_outputs;
    uint64_t m_visitStamp = 0;
    size_t m_configOffset = 0;
    size_t m_instanceOffset = 0;
};

}
