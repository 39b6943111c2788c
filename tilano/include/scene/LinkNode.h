#pragma once

#include "scene/TransformNode.h"

namespace morvik::tilano {

// Stands for another scene file. When a link that was loaded is attached, that scene takes its place.
class LinkNode : public TransformNode {
    MORVIK_NODE(LinkNode, TransformNode)

public:
    LinkNode();
    ~LinkNode() override;

    StringProperty FilePath{u""};  // below the chunk folder

    // False, and the link stays, when it has no parent or the file does not load.
    bool Resolve();

    void Emit(MemoryTracer* tracer) override;

protected:
    bool InternalLoad(Deserializer& in) override;

private:
    void OnNodeAttached(Node* node);
};

}
