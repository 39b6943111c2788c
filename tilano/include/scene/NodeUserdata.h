#pragma once

#include "core/diagnostics/MemoryTracer.h"
#include "core/memory/Referenced.h"
#include "core/text/NameHash.h"

namespace morvik {
class MemoryStream;
}

namespace morvik::tilano {

class Node;

// A record that a higher layer hangs on a node and that is saved with it. Clones of the node share it.
// A subclass has an s_ClassNameHash, which is its runtime id and the name it is registered under.
class NodeUserdata : public Referenced, public ITraceable {
public:
    static constexpr uint32_t s_ClassNameHash = NameHash("None");

    virtual uint32_t GetClassRuntimeId() const { return s_ClassNameHash; }
    // The class that reads the record back.
    virtual uint32_t GetClassSerializationId() const { return GetClassRuntimeId(); }

    virtual bool Save(MemoryStream& /*stream*/, Node* /*node*/) { return true; }
    virtual bool Load(MemoryStream& /*stream*/, Node* /*node*/) { return true; }
    virtual bool Reload(Node* /*node*/) { return true; }

    void Emit(MemoryTracer*) override {}
};

}
