#pragma once

#include "drawables/Sprite.h"
#include "scene/NodeVisitor.h"

namespace morvik::tilano {

// Has the sprites that it visits look their texture up again: all of them, or only those that lack it.
class SpriteRelinkVisitor final : public NodeVisitor {
public:
    explicit SpriteRelinkVisitor(bool onlyMissing) : m_onlyMissing(onlyMissing) {}

    using NodeVisitor::Apply;
    void Apply(Node* node) override {
        auto* sprite = tilano_cast<Sprite>(node);
        if (sprite && (!m_onlyMissing || (sprite->HasTexture() && !sprite->GetTexture()))) {
            sprite->RelinkTexture();
        }
    }

private:
    const bool m_onlyMissing;
};

}
