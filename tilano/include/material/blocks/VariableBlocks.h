#pragma once

#include "content/Deserializer.h"
#include "content/Serializer.h"
#include "core/memory/Binary.h"
#include "material/graph/MaterialBlockT.h"

// The blocks through which a node's data enters a material, and those that hold a value for later.

namespace morvik::tilano {

struct ShaderProgramType {
    enum Enum : uint32_t { Fragment = 0, Vertex = 1 };
};

// Where the values of a vertex attribute lie. The memory stays the node's. Without a stream nothing is read.
struct PerVertexSource {
    static constexpr auto kNoStream = static_cast<uint32_t>(-1);

    uint32_t offset = kNoStream;
    uint32_t stride = 0;         // 0 for packed values
    const void* base = nullptr;  // null for the vertex buffer that is bound when the node draws

    // Nodes that differ only in their vertices can share a draw.
    bool operator==(const PerVertexSource&) const { return true; }
};

// A vertex attribute.
template <typename T>
class MaterialBlock_PerVertexVariable
    : public MaterialBlockT<MaterialBlock_PerVertexVariable<T>, MaterialBlockWithInstance<PerVertexSource>> {
public:
    static constexpr BlockClassName Name() { return {"PerVertexVariable", kMaterialTypeWord<T>}; }

    MaterialOutputOf<T> Variable_Out{this, "Variable_Out"};
};

// A uniform of either stage, whose value each node sets.
template <typename T>
class MaterialUniform : public MaterialBlockWithInstance<T> {
public:
    bool SaveInstance(const std::byte* instance, Serializer& out) const override {
        return out.Write("VariableValue", *this->GetProperty(instance));
    }
    bool LoadInstance(std::byte* instance, Deserializer& in) const override {
        return in.Read("VariableValue", *this->GetProperty(instance));
    }

    MaterialOutputOf<T> Variable_Out{this, "Variable_Out"};
};

template <typename T>
class MaterialBlock_VertexGlobalVariable
    : public MaterialBlockT<MaterialBlock_VertexGlobalVariable<T>, MaterialUniform<T>> {
public:
    static constexpr BlockClassName Name() { return {"VertexGlobalVariable", kMaterialTypeWord<T>}; }
};

template <typename T>
class MaterialBlock_FragmentGlobalVariable
    : public MaterialBlockT<MaterialBlock_FragmentGlobalVariable<T>, MaterialUniform<T>> {
public:
    static constexpr BlockClassName Name() { return {"FragmentGlobalVariable", kMaterialTypeWord<T>}; }
};

// See TextureVariableBlock.h.
template <>
class MaterialBlock_FragmentGlobalVariable<Texture>;

// The packed elements of a uniform array, shared with the node that gave them.
struct ArrayElements {
    Binary bytes;

    // The same storage, not the same contents.
    bool operator==(const ArrayElements& other) const { return bytes.data() == other.bytes.data(); }
};

// What uniform arrays of all element types have in common.
class MaterialUniformArray : public MaterialBlockWithInstance<ArrayElements> {
public:
    bool operator==(const MaterialBlock& other) const override;
    bool Save(Serializer& out) const override;
    bool Load(Deserializer& in) override;

    ShaderProgramType::Enum ProgramType = ShaderProgramType::Fragment;
    uint32_t ElementCount = 0;  // as the shader declares it
};

template <typename T>
class MaterialBlock_ArrayGlobalVariable
    : public MaterialBlockT<MaterialBlock_ArrayGlobalVariable<T>, MaterialUniformArray> {
public:
    static constexpr BlockClassName Name() { return {"ArrayGlobalVariable", kMaterialTypeWord<T>}; }

    MaterialOutputArray<T> Variable_Out{this, "Variable_Out"};
};

// Computed for each vertex, and read in between them for each fragment.
template <typename T>
class MaterialBlock_InterpolatedGlobalValue : public MaterialBlockT<MaterialBlock_InterpolatedGlobalValue<T>> {
public:
    static constexpr BlockClassName Name() { return {"InterpolatedGlobalValue", kMaterialTypeWord<T>}; }

    MaterialInputOf<T> Variable_In{this, "Variable_In"};
    MaterialOutputOf<T> Variable_Out{this, "Variable_Out"};
};

// A value that its stage computes once, however many blocks read it.
template <typename T>
class MaterialLocal : public MaterialBlock {
public:
    MaterialInputOf<T> Initializer_In{this, "Initializer_In"};
    MaterialOutputOf<T> Value_Out{this, "Value_Out"};
};

template <typename T>
class MaterialBlock_VertexLocalVariable
    : public MaterialBlockT<MaterialBlock_VertexLocalVariable<T>, MaterialLocal<T>> {
public:
    static constexpr BlockClassName Name() { return {"VertexLocalVariable", kMaterialTypeWord<T>}; }
};

template <typename T>
class MaterialBlock_FragmentLocalVariable
    : public MaterialBlockT<MaterialBlock_FragmentLocalVariable<T>, MaterialLocal<T>> {
public:
    static constexpr BlockClassName Name() { return {"FragmentLocalVariable", kMaterialTypeWord<T>}; }
};

}
