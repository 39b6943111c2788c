#pragma once

namespace morvik::tilano {

class Camera;
class Node;
class RenderableNode;
class Timeline;
class TransformNode;

// Node::Accept shows it a node and all below it, parents first. What a subclass does not override for a kind of
// node goes to the overload for that kind's base. The tree must not change meanwhile.
class NodeVisitor {
public:
    virtual ~NodeVisitor() = default;

    virtual void Apply(Node* /*node*/) {}
    virtual void Apply(TransformNode* node);
    virtual void Apply(RenderableNode* node);
    virtual void Apply(Timeline* node);
    virtual void Apply(Camera* node);
};

}
