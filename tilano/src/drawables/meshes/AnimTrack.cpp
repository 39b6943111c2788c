/*
 * Fades the weight of a skeletal animation in and out. SetActive chooses the direction and starts
 * the fade; Update moves m_easeProgress towards 1 or 0 and turns it into m_weight through that
 * direction's curve. m_engaged stays true from activation until the fade out has ended, when
 * OnEaseOut is called.
 */
#include "drawables/meshes/AnimTrack.h"

#include "content/LibraryManager.h"
#include "scene/Interpolate.h"

namespace morvik::tilano {

namespace {

constexpr RealFloat kMillisecondsPerSecond = 1000;

struct Curves {
    Interpolate::EasingFunction in;
    Interpolate::EasingFunction out;
};

// By AnimEaseFunction.
constexpr Curves kCurves[] = {
    {Interpolate::Linear, Interpolate::Linear},
    {Interpolate::Linear, Interpolate::Linear},
    {Interpolate::Linear, Interpolate::Linear},
    {Interpolate::EaseInQuad, Interpolate::EaseOutQuad},
    {Interpolate::EaseInCubic, Interpolate::EaseOutCubic},
    {Interpolate::EaseInQuart, Interpolate::EaseOutQuart},
    {Interpolate::EaseInQuint, Interpolate::EaseOutQuint},
    {Interpolate::EaseInSine, Interpolate::EaseOutSine},
    {Interpolate::EaseInExpo, Interpolate::EaseOutExpo},
    {Interpolate::EaseInCirc, Interpolate::EaseOutCirc},
    {Interpolate::EaseInElastic, Interpolate::EaseOutElastic},
    {Interpolate::EaseInBack, Interpolate::EaseOutBack},
    {Interpolate::EaseInBounce, Interpolate::EaseOutBounce},
};
// The table is indexed by the enum's value. This catches a wrong number of rows, but not a wrong
// order.
static_assert(std::size(kCurves) == AnimEaseFunction::Bounce + 1);

}

void AnimTrack::SetEaseParameters(AnimEaseFunction::Enum easeIn, RealFloat easeInTime, AnimEaseFunction::Enum easeOut,
                                  RealFloat easeOutTime) {
    m_easeIn = {easeIn, easeInTime};
    m_easeOut = {easeOut, easeOutTime};
}

void AnimTrack::SetActive(bool active) {
    // A running fade keeps its progress and only turns round: switched off at 0.4 on the way in,
    // it runs back from 0.4.
    if (!m_easing) {
        // m_engaged must be read before it is updated below, or a first activation would start at
        // 1 and skip its fade in.
        m_easeProgress = m_engaged ? 1 : 0;
        m_easing = true;
    }
    m_engaged = m_engaged || active;
    m_active = active;
}

RealFloat AnimTrack::EvaluateEaseTime(RealFloat progress) const {
    const AnimEaseFunction::Enum function = (m_active ? m_easeIn : m_easeOut).function;
    if (function >= std::size(kCurves)) {
        return 1;
    }
    const Interpolate::EasingFunction curve = m_active ? kCurves[function].in : kCurves[function].out;
    // Progress falls from 1 to 0 while fading out, so the out curve is run through backwards.
    return curve(progress, 0, 1, 1);
}

void AnimTrack::Update(RealFloat dt, RealFloat /*time*/) {
    if (!m_easing) {
        return;
    }
    const RealFloat length = (m_active ? m_easeIn : m_easeOut).milliseconds;
    // dt is in seconds and the length in milliseconds: 0.05 s of 200 ms is a step of 0.25. A
    // length of 0 gives a full step, which ends the fade in this update from wherever it stood.
    const RealFloat step = length > 0 ? dt * kMillisecondsPerSecond / length : 1;
    m_easeProgress += m_active ? step : -step;

    m_easing = m_active ? m_easeProgress < 1 : m_easeProgress > 0;
    // The curve is used only between the ends. Progress may overshoot on the last step, so the
    // final weight is set outright.
    if (m_easing) {
        m_weight = EvaluateEaseTime(m_easeProgress);
    } else if (m_active) {
        m_weight = 1;
    } else {
        m_weight = 0;
        // Cleared before the call, so a SetActive from within OnEaseOut starts a new fade in from
        // 0.
        m_engaged = false;
        OnEaseOut();
    }
}

void AnimTrack::EvaluateTransforms(SkeletalTypes::Pose pose) const {
    // An animation must have been set by now. The pose is taken at a share of its length.
    m_animation->GetTransformations(m_animation->GetLength() * GetPlaybackPercentage(), pose);
}

bool AnimTrack::Save(Serializer& out) {
    return out.Write("Anim", m_animation ? m_animation->GetID() : 0) && out.Write("BlendMode", m_blendMode) &&
           out.Write("EaseInFunc", m_easeIn.function) && out.Write("EaseOutFunc", m_easeOut.function) &&
           out.Write("EaseIn", m_easeIn.milliseconds) && out.Write("EaseOut", m_easeOut.milliseconds);
}

bool AnimTrack::Load(Deserializer& in) {
    uint32_t animationId = 0;
    Ref<SkeletalAnimation> animation;
    // An unknown animation fails the load before any member is changed, whereas a failure further
    // down keeps the values read so far.
    if (!in.Read("Anim", animationId) ||
        !LibraryManager::Instance().GetCurrentSkeletalAnimationLibrary().Find(animationId, animation)) {
        return false;
    }
    SetAnimation(animation);
    return in.ReadEnum("BlendMode", m_blendMode) && in.ReadEnum("EaseInFunc", m_easeIn.function) &&
           in.ReadEnum("EaseOutFunc", m_easeOut.function) && in.Read("EaseIn", m_easeIn.milliseconds) &&
           in.Read("EaseOut", m_easeOut.milliseconds);
}

void AnimTrack::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"AnimTrack");
    tracer->EmitAllocation(sizeof(AnimTrack));
    tracer->EmitObject(m_animation.get());
}

}
