#pragma once

#include "scene/Node.h"
#include "scene/properties/Property.h"

namespace morvik::tilano {

// A node of class T that is stored inside its owner instead of in the tree. It may hold none.
template <class T>
class NodeWrapperProperty : public Property {
public:
    const Ref<T>& Value() const { return m_node; }

    NodeWrapperProperty& operator=(const Ref<T>& node) {
        m_node = node;
        return *this;
    }

    bool Load(Deserializer& in) override {
        const auto wrapper = in.Enter("WrapNode");
        if (!wrapper) {
            return true;
        }
        const auto stored = in.Enter("Node");
        return !stored || LoadNode(in);
    }

    bool Serialize(Serializer& out) override {
        return !m_node || out.WriteElement("WrapNode", [&] { return m_node->Save(out); });
    }

    bool Clone(const IPropertySerialize& source) override {
        const auto* other = dynamic_cast<const NodeWrapperProperty*>(&source);
        if (other) {
            m_node = other->m_node ? tilano_cast<T>(other->m_node->Clone()) : nullptr;
        }
        return other != nullptr;
    }

    void Emit(MemoryTracer* tracer) override {
        if (m_node) {
            m_node->Emit(tracer);
        }
    }

private:
    // The element must name a class, but the node is a T whichever that is.
    bool LoadNode(Deserializer& in) {
        const Ref<T> node = ClassFactory::Instance().Create<T>(T::s_ClassNameHash);
        if (uint32_t type = 0; !in.Read("Type", type) || !node || !node->Load(in)) {
            return false;
        }
        m_node = node;
        return true;
    }

    Ref<T> m_node;
};

}
