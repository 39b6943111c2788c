#pragma once

#include "drawables/Sprite.h"
#include "scene/NodeVisitor.h"

namespace morvik::tilano {

// Has every sprite that it visits look its texture up again.
class SpriteRelinkVisitor final : public NodeVisitor {
public:
    using NodeVisitor::Apply;

    void Apply(Node* node) override {
        if (auto* sprite = tilano_cast<Sprite>(node)) {
            sprite->RelinkTexture();
        }
    }
};

}
