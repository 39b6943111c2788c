#pragma once

#include "drawables/meshes/SkeletalAnimation.h"

namespace morvik::tilano {

// How a track's weight enters the blend of a mesh's tracks. Stored in files; any other number means Additive.
struct AnimBlendMode {
    enum Enum : uint32_t {
        Normalized = 0,  // shares a weight of 1 with the other tracks of this mode
        Additive = 1,    // comes on top, with its weight as it is
    };
};

// The curve of a track's weight. Stored in files; any higher number keeps the weight at 1.
struct AnimEaseFunction {
    enum Enum : uint32_t {
        None = 0,  // this and 1 are linear too
        Linear = 2,
        Quad,
        Cubic,
        Quart,
        Quint,
        Sine,
        Expo,
        Circ,
        Elastic,
        Back,
        Bounce,
    };
};

// Plays one skeletal animation on one mesh instance, with a weight that eases in when the track is switched on and
// out when it is switched off. A subclass says where in the animation it stands.
// Render thread, or under the host lock.
class AnimTrack : public Referenced, public ITraceable {
public:
    virtual void SetAnimation(const Ref<SkeletalAnimation>& animation) { m_animation = animation; }
    const Ref<SkeletalAnimation>& GetAnimation() const { return m_animation; }

    void SetBlendMode(AnimBlendMode::Enum mode) { m_blendMode = mode; }
    AnimBlendMode::Enum GetBlendMode() const { return m_blendMode; }
    // The times are in milliseconds.
    void SetEaseParameters(AnimEaseFunction::Enum easeIn, RealFloat easeInTime, AnimEaseFunction::Enum easeOut,
                           RealFloat easeOutTime);

    // An ease that is under way turns round where it stands.
    void SetActive(bool active);
    // Stays true until the weight has eased out.
    bool IsActive() const { return m_engaged; }
    RealFloat GetWeight() const { return m_weight; }
    // The weight at that progress of the ease that leads where the track is going.
    RealFloat EvaluateEaseTime(RealFloat progress) const;

    // Advances the ease. `dt` is in seconds, `time` the frame of the mesh instance.
    virtual void Update(RealFloat dt, RealFloat time);

    // Where it stands in the animation, from 0 to 1.
    virtual RealFloat GetPlaybackPercentage() const = 0;
    // The pose there. Needs an animation.
    void EvaluateTransforms(SkeletalTypes::Pose pose) const;

    // These write into the current element, and read from it.
    virtual bool Save(Serializer& out);
    virtual bool Load(Deserializer& in);
    void Emit(MemoryTracer* tracer) override;

protected:
    AnimTrack() = default;
    AnimTrack(const AnimTrack&) = default;

    // False from the moment it is switched off, while the weight still eases out.
    bool IsSwitchedOn() const { return m_active; }

    // The weight has come down to 0.
    virtual void OnEaseOut() {}

private:
    struct Ease {
        AnimEaseFunction::Enum function = AnimEaseFunction::None;
        RealFloat milliseconds = 0;
    };

    Ref<SkeletalAnimation> m_animation;
    AnimBlendMode::Enum m_blendMode = AnimBlendMode::Normalized;
    Ease m_easeIn;
    Ease m_easeOut;

    bool m_active = false;   // the switch
    bool m_engaged = false;  // on, or still easing out
    bool m_easing = false;
    RealFloat m_easeProgress = 0;  // rises to 1 and falls back to 0
    RealFloat m_weight = 0;
};

}
