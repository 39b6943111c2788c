// How a text node keeps its background around itself.

#include "text/Text.h"

namespace morvik::tilano {
namespace {

// Setting a property has the node compute its matrix again, even for the same value.
template <class T>
void Follow(BaseAnimatedProperty<T>& follower, const BaseAnimatedProperty<T>& leader) {
    if (follower.Value() != leader.Value()) {
        follower.Set(leader.Value());
    }
}

}

void Text::SetBackground(const Ref<Node>& background) {
    m_background = background;
    EnableBackGround = background != nullptr;
    LayoutBackgroundSprite();
}

void Text::LayoutBackgroundSprite() {
    PlaceBackground();
}

void Text::PlaceBackground() {
    if (auto* background = tilano_cast<TransformNode>(m_background.get())) {
        Follow(background->Position, Position);
        Follow(background->Rotation, Rotation);
        Follow(background->Opacity, Opacity);
        background->Visible = Visible.Value() && Enabled.Value();
        background->TwoDimension = TwoDimension.Value();
    }
}

}
