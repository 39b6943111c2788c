#pragma once

#include "core/memory/Ref.h"
#include "material/graph/MaterialValue.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

// The ports through which blocks are joined. They carry no values: a connection becomes shader text.
// A port is a member of its block and enters itself there, so the order of the members is the order of the ports.
// Assigning one block to another copies its settings and leaves the ports as they are.

namespace morvik::tilano {

class MaterialBlock;

// Knows nothing of the inputs that read it.
class MaterialOutput {
public:
    MaterialOutput(MaterialBlock* parent, std::string_view name);
    MaterialOutput(const MaterialOutput&) = delete;
    MaterialOutput& operator=(const MaterialOutput&) { return *this; }

    MaterialBlock* GetParent() const { return m_parent; }

    // The hash of the port's name.
    uint32_t GetId() const { return m_id; }

    // Its place among the outputs of its block.
    uint32_t GetIndex() const { return m_index; }

private:
    MaterialBlock* m_parent;
    uint32_t m_id;
    uint32_t m_index;
};

// Reads one output of another block, and keeps that block alive.
class MaterialInput {
public:
    // The two roots of a material have no parent.
    MaterialInput(MaterialBlock* parent, std::string_view name);
    ~MaterialInput();
    MaterialInput(const MaterialInput&) = delete;
    MaterialInput& operator=(const MaterialInput&) { return *this; }

    uint32_t GetId() const { return m_id; }

    // Both are null while the input is not connected.
    MaterialOutput* GetPeerOutput() const { return m_peer; }
    MaterialBlock* GetPeerParent() const { return m_peer ? m_peer->GetParent() : nullptr; }

    // Takes an output of any type: a wrong one shows when the shader is compiled. Null disconnects.
    void UnsafeConnect(MaterialOutput* output);

private:
    uint32_t m_id;
    MaterialOutput* m_peer = nullptr;
    Ref<MaterialBlock> m_peerBlock;
};

// Inputs named by a stem and their number: "Column0_In", "Column1_In" and so on.
class NumberedInputs {
public:
    NumberedInputs(MaterialBlock* parent, std::string_view stem, size_t count);
    NumberedInputs& operator=(const NumberedInputs&) { return *this; }

    MaterialInput& operator[](size_t number) { return *m_inputs[number]; }

private:
    std::vector<std::unique_ptr<MaterialInput>> m_inputs;
};

template <typename T>
class MaterialOutputT : public MaterialOutput {
public:
    using MaterialOutput::MaterialOutput;
};

template <typename Output>
class MaterialInputBase : public MaterialInput {
public:
    using MaterialInput::MaterialInput;

    void Connect(Output& output) { UnsafeConnect(&output); }
};

template <typename T>
using MaterialOutputOf = MaterialOutputT<PortValue<T>>;
template <typename T>
using MaterialInputOf = MaterialInputBase<MaterialOutputOf<T>>;

template <typename T>
using MaterialOutputArray = MaterialOutputT<PortValue<T>[]>;
template <typename T>
using MaterialInputArray = MaterialInputBase<MaterialOutputArray<T>>;

using IntMaterialInput = MaterialInputOf<int>;
using IntMaterialOutput = MaterialOutputOf<int>;
using RealMaterialInput = MaterialInputOf<RealFloat>;
using RealMaterialOutput = MaterialOutputOf<RealFloat>;
using Vector2MaterialInput = MaterialInputOf<Vector2>;
using Vector2MaterialOutput = MaterialOutputOf<Vector2>;
using Vector3MaterialInput = MaterialInputOf<Vector3>;
using Vector3MaterialOutput = MaterialOutputOf<Vector3>;
using Vector4MaterialInput = MaterialInputOf<Vector4>;
using Vector4MaterialOutput = MaterialOutputOf<Vector4>;
using SamplerMaterialInput = MaterialInputOf<Texture>;
using SamplerMaterialOutput = MaterialOutputOf<Texture>;

}
