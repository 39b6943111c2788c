/*
 * Registers ports with the block they belong to and connects inputs to outputs. The parent lists
 * its ports as plain pointers, in the order of their construction.
 */
#include "material/graph/MaterialPorts.h"

#include "material/graph/MaterialBlock.h"

#include <string>

namespace morvik::tilano {

MaterialOutput::MaterialOutput(MaterialBlock* parent, std::string_view name)
    : m_parent(parent), m_id(NameHash(name)), m_index(parent->m_outputs.size()) {
    // Comes after the index is taken from the size, so the first output has index 0.
    parent->m_outputs.push_back(this);
}

MaterialInput::MaterialInput(MaterialBlock* parent, std::string_view name) : m_id(NameHash(name)) {
    if (parent) {
        parent->m_inputs.push_back(this);
    }
}

MaterialInput::~MaterialInput() = default;

void MaterialInput::UnsafeConnect(MaterialOutput* output) {
    m_peer = output;
    m_peerBlock = GetPeerParent();
}

NumberedInputs::NumberedInputs(MaterialBlock* parent, std::string_view stem, size_t count) {
    for (size_t number = 0; number < count; ++number) {
        // The stem "Column" and a count of 2 give "Column0_In" and "Column1_In".
        m_inputs.push_back(std::make_unique<MaterialInput>(parent, std::string(stem) + std::to_string(number) + "_In"));
    }
}

}
