#pragma once

#include "scene/Interpolate.h"
#include "scene/properties/AnimatedProperty.h"
#include "scene/properties/SampleController.h"

// Animating a property in code. The result is a sample controller, so it is saved with the scene.
//
//     Animate(title->Opacity, {{0, 0}, {15, 1, Interpolate::OutQuad}, {75, 1}, {90, 0}});
//     Animate(photo->Position, 0, 90, [](RealFloat frame) { return Vector3{frame / 2, 0, 0}; });
namespace morvik::tilano {

template <class T>
struct Keyframe {
    uint32_t frame = 0;
    T value{};
    Interpolate::Function easing = Interpolate::NoEasing;  // of the way here from the keyframe before
};

// Gives the property the value `valueAt(frame)` from the first frame to the last, both included.
template <class T, class Function>
void Animate(BaseAnimatedProperty<T>& property, uint32_t firstFrame, uint32_t lastFrame, Function valueAt) {
    List<T> samples;
    for (uint64_t frame = firstFrame; frame <= lastFrame; ++frame) {
        samples.push_back(valueAt(static_cast<RealFloat>(frame)));
    }
    if (samples.empty()) {
        return;
    }
    property.SetConstant(samples.front());
    property.AddController(MakeRef<SampleController<T>>(firstFrame, std::move(samples)));
}

// The keyframes are in the order of their frames.
template <class T>
void Animate(BaseAnimatedProperty<T>& property, const List<Keyframe<std::type_identity_t<T>>>& keyframes) {
    if (keyframes.empty()) {
        return;
    }
    const Keyframe<T>* from = keyframes.begin();
    Animate(property, from->frame, keyframes.back().frame, [&](RealFloat frame) -> T {
        while (from != &keyframes.back() && from[1].frame <= frame) {
            ++from;
        }
        if constexpr (Blendable<T>) {
            if (from->frame < frame) {
                const Keyframe<T>& to = from[1];
                const RealFloat way = Interpolate::Tween(frame - from->frame, 0, 1, to.frame - from->frame, to.easing);
                return Blend(from->value, to.value, way);
            }
        }
        return from->value;
    });
}

}
