// How a text node keeps its background around itself.

#include "text/Text.h"

#include "drawables/ninepatch/NinePatchSprite.h"

namespace morvik::tilano {
namespace {

// Setting a property has the node compute its matrix again, even for the same value.
template <class T>
void Follow(BaseAnimatedProperty<T>& follower, const BaseAnimatedProperty<T>& leader) {
    if (follower.Value() != leader.Value()) {
        follower.Set(leader.Value());
    }
}

// A frame or a texture without an area gives a background without one.
RealFloat Ratio(RealFloat length, RealFloat unit) {
    return unit != 0 ? length / unit : 0;
}

}

void Text::SetBackground(const Ref<Node>& background) {
    m_background = background;
    EnableBackGround = background != nullptr;
    LayoutBackgroundSprite();
}

// The nine-patch keeps the size of its texture, and is scaled to cover the text and its own margins.
void Text::LayoutBackgroundSprite() {
    auto* sprite = tilano_cast<NinePatchSprite>(m_background.get());
    const Ref<Texture> texture = sprite ? sprite->GetTexture() : nullptr;
    if (!texture) {
        return;
    }
    const RectangleF& margin = sprite->ContentMargin.Value();
    const RectangleF frame{
        Scale.GetX() * m_renderRect.left - margin.left,
        Scale.GetY() * m_renderRect.top - margin.top,
        Scale.GetX() * m_renderRect.right + margin.right,
        Scale.GetY() * m_renderRect.bottom + margin.bottom,
    };
    const SizeI size = texture->GetDimensions();
    const Vector3 scale{Ratio(frame.Width(), size.width), Ratio(frame.Height(), size.height), 1};
    sprite->Scale = scale;
    sprite->PivotPosition = Vector3{Ratio(PivotPosition.GetX() + frame.left, scale.x),
                                    Ratio(PivotPosition.GetY() + frame.top, scale.y), PivotPosition.GetZ()};
    sprite->Size = size;
    PlaceBackground();
}

void Text::PlaceBackground() {
    if (auto* background = tilano_cast<TransformNode>(m_background.get())) {
        Follow(background->Position, Position);
        background->SetLayoutPositionOffset(GetLayoutPositionOffset());
        Follow(background->Rotation, Rotation);
        Follow(background->Opacity, Opacity);
        background->Visible = Visible.Value() && Enabled.Value();
        background->TwoDimension = TwoDimension.Value();
    }
}

// It is nobody's child, and so does not learn that a snapshot or a freeze frame ignores culling and outer opacity.
void Text::SetUpBackground(GraphicsDevice& device) {
    auto* background = tilano_cast<TransformNode>(m_background.get());
    if (!background || !m_backgroundLives) {
        return;
    }
    background->MergeOpacity(GetParent() ? GetParent()->GetOpacity() : 1);
    background->AdjustRenderFlag(/*force=*/false, /*culling=*/false);
    if (background->RenderEnabled()) {
        background->DrawSetup(device);
    }
}

}
