/*
 * Passes each node type on to the overload for its base class, ending at plain nodes, with casts
 * that select the next overload and keep a call from repeating itself.
 */
#include "scene/NodeVisitor.h"

#include "scene/Camera.h"
#include "scene/RenderableNode.h"
#include "scene/timeline/Timeline.h"

namespace morvik::tilano {

void NodeVisitor::Apply(TransformNode* node) {
    Apply(static_cast<Node*>(node));
}

void NodeVisitor::Apply(RenderableNode* node) {
    Apply(static_cast<TransformNode*>(node));
}

void NodeVisitor::Apply(Timeline* node) {
    Apply(static_cast<TransformNode*>(node));
}

void NodeVisitor::Apply(Camera* node) {
    Apply(static_cast<TransformNode*>(node));
}

}
