#pragma once

#include "scene/TransformNode.h"

namespace morvik::tilano {

// Stands for another scene file. When the timeline that loads the link has attached it, that scene takes its place.
class LinkNode : public TransformNode {
    MORVIK_NODE(LinkNode, TransformNode)

public:
    LinkNode();

    StringProperty FilePath{u""};  // below the chunk folder

    // False, and the link stays, when it has no parent or the file does not load.
    bool Resolve();

    // For the timeline that has loaded it. Resolves it, unless the host wants links to stay.
    void OnNodeAttached();

    void Emit(MemoryTracer* tracer) override;
};

}
