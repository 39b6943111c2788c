// How a text node keeps its background around itself.

#include "text/Text.h"

#include "drawables/ninepatch/NinePatchSprite.h"

namespace morvik::tilano {
namespace {

// Setting a property has the node compute its matrix again, even for the same value.
template <class T>
void Follow(BaseAnimatedProperty<T>& follower, const T& value) {
    if (follower.Value() != value) {
        follower.Set(value);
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
}

// The nine-patch keeps the size of its texture, and is scaled to cover the text and its own margins. Those do not grow
// with the text.
void Text::LayoutBackgroundSprite() {
    auto* sprite = tilano_cast<NinePatchSprite>(m_background.get());
    const Ref<Texture> texture = sprite ? sprite->GetTexture() : nullptr;
    if (!texture) {
        return;
    }
    const RectangleF text = GetRenderRect();
    const RectangleF& margin = sprite->ContentMargin.Value();
    const Vector3& textScale = Scale.Value();
    const Vector3& pivot = PivotPosition.Value();
    const auto [left, right] = std::minmax({(text.left + pivot.x) * textScale.x, (text.right + pivot.x) * textScale.x});
    const auto [top, bottom] = std::minmax({(text.top + pivot.y) * textScale.y, (text.bottom + pivot.y) * textScale.y});
    const RectangleF frame{left - margin.left, top - margin.top, right + margin.right, bottom + margin.bottom};

    const SizeI size = texture->GetDimensions();
    const Vector3 scale{Ratio(frame.Width(), size.width), Ratio(frame.Height(), size.height), 1};
    Follow(sprite->Scale, scale);
    Follow(sprite->PivotPosition, {Ratio(frame.left, scale.x), Ratio(frame.top, scale.y), pivot.z * textScale.z});
    Follow(sprite->Size, size);
}

void Text::PlaceBackground() {
    LayoutBackgroundSprite();
    if (auto* background = tilano_cast<TransformNode>(m_background.get())) {
        Follow(background->Position, Position.Value());
        background->SetLayoutPositionOffset(GetLayoutPositionOffset());
        Follow(background->Rotation, Rotation.Value());
        Follow(background->Opacity, Opacity.Value());
        background->Visible = Visible.Value() && Enabled.Value();
        background->TwoDimension = TwoDimension.Value();
    }
}

// It is nobody's child, and so does not learn that a snapshot or a freeze frame ignores culling and outer opacity.
void Text::SetUpBackground(GraphicsDevice& device) {
    auto* background = tilano_cast<TransformNode>(m_background.get());
    if (!background || !m_backgroundLives || m_glyphs.empty()) {
        return;
    }
    background->MergeOpacity(GetParent() ? GetParent()->GetOpacity() : 1);
    background->AdjustRenderFlag(/*force=*/false, /*culling=*/false);
    if (background->RenderEnabled()) {
        background->DrawSetup(device);
    }
}

}
