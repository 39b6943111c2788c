/*
 * Builds the timelines, sprites, texts and masks that scenes are put together from. Nodes come
 * from the class factory, are attached to a parent and only then brought to the front, so the
 * order of calls is the order of drawing. Clocks run by their own time and layers by their
 * parent's, whose length they copy when they are made. A parent must therefore have its duration
 * before layers are added to it.
 */
#include "content/scenes/Nodes.h"

#include "content/LibraryManager.h"
#include "highlight/controls/ZarvoBase.h"
#include "host/TypeIds.h"
#include "text/fonts/FontLibrary.h"
#include "view/ControlInformation.h"

#include <cmath>

namespace morvik::content {

using namespace tilano;

namespace {

template <class T>
Ref<T> MakeNode(const String& name) {
    const Ref<T> node = ClassFactory::Instance().Create<T>(T::s_ClassNameHash);
    node->Name = name;
    return node;
}

// The parent has to keep the node alive, as the caller gets a plain reference and the Ref may be a
// temporary.
template <class T>
T& PutOnTop(Timeline& parent, const Ref<T>& node) {
    parent.Attach(node);
    node->SendToFront();
    return *node;
}

Ref<Timeline> MakeTimeline(const String& name, RealFloat frames) {
    const auto timeline = MakeNode<Timeline>(name);
    timeline->Dimensions = kScreenSize;
    timeline->FramesPerSecond = kFramesPerSecond;
    timeline->InFrame = 0;
    timeline->TimelineInFrame = 0;
    timeline->TimelineDuration = frames;
    return timeline;
}

List<Vector3> Triangles(const Shapes& shapes) {
    List<Vector3> vertices;
    for (const Outline& shape : shapes) {
        // A fan around the first corner: four corners give 0 1 2 and 0 2 3. This fills convex
        // shapes only, and fewer than three corners give nothing.
        for (size_t corner = 1; corner + 1 < shape.size(); ++corner) {
            vertices.push_back(At(shape[0]));
            vertices.push_back(At(shape[corner]));
            vertices.push_back(At(shape[corner + 1]));
        }
    }
    return vertices;
}

}

// With y growing downwards, 0 points right and 90 points down.
Vector2 Heading(float degrees) {
    const float angle = degrees * kPi / 180;
    return {std::cos(angle), std::sin(angle)};
}

Quaternion Turn(float degrees) {
    // A quaternion holds the half angle: a turn of 90 gives a z and a w of about 0.71 each.
    const Vector2 half = Heading(degrees / 2);
    return {.z = half.y, .w = half.x};
}

float Ease(Interpolate::Function easing, float share) {
    return Interpolate::Tween(std::clamp(share, 0.0f, 1.0f), 0, 1, 1, easing);
}

Ref<Timeline> MakeClock(const String& name, int frames) {
    const auto clock = MakeTimeline(name, frames);
    clock->Duration = frames;  // where it stops or turns round when it runs inside another timeline
    clock->Synchronous = false;
    clock->PlaybackMode = PlaybackMode::Once;
    clock->PlaybackState = PlaybackState::Stopped;
    return clock;
}

Timeline& AddClock(Timeline& parent, const String& name, int frames) {
    return PutOnTop(parent, MakeClock(name, frames));
}

void MarkBegin(Timeline& clock) {
    const auto frames = static_cast<int32_t>(clock.TimelineDuration.Value());
    clock.Markers.Reference().push_back({.name = zarvo::ZarvoBase::BeginMarker, .length = frames});
}

Timeline& AddLayer(Timeline& parent, const String& name) {
    return PutOnTop(parent, MakeTimeline(name, parent.TimelineDuration.Value()));
}

Timeline& AddContainer(Timeline& parent, const String& name) {
    // Two layers, since the inner one carries the control: the caller can animate the outer one
    // without touching it.
    Timeline& carrier = AddLayer(parent, name + u" carrier");
    fx::ControlInformation::AddTo(AddLayer(carrier, name), fx::typeids::kFxSceneContainer, name);
    return carrier;
}

Sprite& AddSprite(Timeline& parent, const String& name, Vector2 middle, Vector2 size) {
    Sprite& sprite = PutOnTop(parent, MakeNode<Sprite>(name));
    // Size takes whole pixels, so 26.3 becomes 27. The pivot uses the rounded size too, or the
    // sprite would sit off its middle.
    const SizeI whole{static_cast<int>(std::ceil(size.x)), static_cast<int>(std::ceil(size.y))};
    sprite.Size = whole;
    sprite.PivotPosition = {-whole.width / 2.0f, -whole.height / 2.0f, 0};
    sprite.Position = At(middle);
    sprite.SetTexture(nullptr);
    return sprite;
}

Sprite& AddPanel(Timeline& parent, Vector2 middle, Vector2 size, const Color& color) {
    Sprite& panel = AddSprite(parent, u"Panel", middle, size);
    panel.SetColor(color);
    return panel;
}

Sprite& AddImage(Timeline& parent, Vector2 middle, Vector2 size, const Canvas& image) {
    Sprite& sprite = AddSprite(parent, u"Image", middle, size);
    // Equal pictures end up with one shared texture, so many sprites can be made from the same
    // canvas.
    sprite.SetTexture(image.ToTexture());
    return sprite;
}

Text& AddText(Timeline& parent, const String& text, Vector2 middle, float width, const String& face, int height,
              const Color& color) {
    FontIdAttributes font;
    font.m_faceName = face;
    font.m_height = static_cast<RealFloat>(height);

    Text& node = PutOnTop(parent, MakeNode<Text>(text));
    node.FontID = LibraryManager::Instance().GetCurrentFontLibrary()->FindFont(font)->GetID();
    node.Color = color;
    node.Position = At(middle + Vector2{0, 0.35f * height});  // of the baseline: half a capital lower
    node.Size = SizeF{width, 0};
    node.HorzAlignment = TextHorzAlignment::Center;
    node.Ellipsis = TextEllipsis::Character;
    node.String = text;
    return node;
}

void PivotOnMiddle(Timeline& layer) {
    // The two cancel out, so an unscaled layer stays where it was. A later animation of Position
    // has to start from kMiddle, not from zero.
    layer.PivotPosition = At(-kMiddle);
    layer.Position = At(kMiddle);
}

void ClipTo(Timeline& layer, int lastFrame, const std::function<Shapes(int frame)>& shapesAt) {
    const auto mask = MakeRef<Mask>();
    mask->Mode = MaskMode::Add;
    mask->Type = MaskType::Triangles;
    for (int frame = 0; frame <= lastFrame; ++frame) {
        // Shapes are not blended. Half a frame early, a clock that is a hair short of a frame still gets its shape.
        mask->AddKeyframe(frame - 0.5f, Triangles(shapesAt(frame)));
    }
    layer.AddMask(mask);
}

void ClipToScreen(Timeline& layer) {
    // A single key at -0.5, as the shape does not change.
    ClipTo(layer, 0, [](int) { return Shapes{Box(kMiddle, kScreen)}; });
}

Outline Box(Vector2 middle, Vector2 size, float degrees) {
    const Vector2 along = Heading(degrees) * (size.x / 2);
    const Vector2 across = Heading(degrees + 90) * (size.y / 2);
    // In order around the edge, as Triangles needs them; unturned, that is clockwise from the top
    // left.
    return {middle - along - across, middle + along - across, middle + along + across, middle - along + across};
}

}
