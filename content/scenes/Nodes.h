#pragma once

#include "content/scenes/Canvas.h"
#include "core/math/Rectangle.h"
#include "core/registry/ClassFactory.h"
#include "drawables/Sprite.h"
#include "scene/properties/Keyframes.h"
#include "scene/timeline/Timeline.h"
#include "text/Text.h"

#include <vector>

// What all scenes are built from. Each Add puts its node ON TOP of those that the parent has already.
namespace morvik::content {

inline constexpr int kFramesPerSecond = 30;
inline constexpr SizeI kScreenSize{1920, 1080};
inline constexpr Vector2 kScreen{kScreenSize.width, kScreenSize.height};
inline constexpr Vector2 kMiddle = kScreen / 2;

using Outline = std::vector<Vector2>;  // of a convex shape
using Shapes = std::vector<Outline>;

constexpr Vector3 At(Vector2 point) {
    return {point.x, point.y, 0};
}

constexpr Vector3 Zoom(float factor) {
    return {factor, factor, 1};
}

// Clockwise.
Quaternion Turn(float degrees);
Vector2 Heading(float degrees);

// `share` runs from 0 to 1, and so does the result.
float Ease(tilano::Interpolate::Function easing, float share);

// `valueAt` is given the share of those frames that has passed, from 0 to 1.
template <class T, class Function>
void AnimateByShare(tilano::BaseAnimatedProperty<T>& property, int frames, Function valueAt) {
    Animate(property, 0, frames, [&](float passed) { return valueAt(passed / frames); });
}

// A timeline of the screen's size with a clock of its own, which stands still until the player starts it.
Ref<tilano::Timeline> MakeClock(const String& name, int frames);
tilano::Timeline& AddClock(tilano::Timeline& parent, const String& name, int frames);
// Gives it the marker "begin", over all its frames.
void MarkBegin(tilano::Timeline& clock);

// A timeline of the screen's size that follows its parent's clock.
tilano::Timeline& AddLayer(tilano::Timeline& parent, const String& name);
// A control into which the player puts another scene. The result is a layer around it, which is free to be animated.
// Without opacity it would halt that scene, so one that is not wanted is moved offstage, where nothing is drawn.
tilano::Timeline& AddContainer(tilano::Timeline& parent, const String& name);
inline constexpr Vector2 kOffstage{0, 4 * kScreen.y};

// These have their pivot, and so their Position, in their middle.
tilano::Sprite& AddSprite(tilano::Timeline& parent, const String& name, Vector2 middle, Vector2 size);
tilano::Sprite& AddPanel(tilano::Timeline& parent, Vector2 middle, Vector2 size, const Color& color);
tilano::Sprite& AddImage(tilano::Timeline& parent, Vector2 middle, Vector2 size, const Canvas& image);

// A line of text with its capitals around `middle`, which ends in an ellipsis where it would be wider than `width`. The
// face is the name of a font family, and the height that of its em.
tilano::Text& AddText(tilano::Timeline& parent, const String& text, Vector2 middle, float width, const String& face,
                      int height, const Color& color);

// Has a layer scale and turn about the middle of the screen, which becomes its Position.
void PivotOnMiddle(tilano::Timeline& layer);

// Shows only that much of the layer: `shapesAt` is asked for each frame of the parent up to `lastFrame`.
void ClipTo(tilano::Timeline& layer, int lastFrame, const std::function<Shapes(int frame)>& shapesAt);
void ClipToScreen(tilano::Timeline& layer);
Outline Box(Vector2 middle, Vector2 size, float degrees = 0);

template <class E>
void AddEffect(tilano::TransformNode& node, const std::function<void(E&)>& setUp) {
    const Ref<E> effect = MakeRef<E>();
    setUp(*effect);
    node.AddEffect(effect);
}

}
