/*
 * Specialises TypeMarshal so that both mode enums are checked against a range of enumerators,
 * while playback info travels one way, into a new Java object.
 */
#pragma once

// How the numbers and messages of animations cross the bridge.

#include "animation/BundlePlacement.h"
#include "animation/IFxAnimation.h"
#include "jni/FxNatives.h"

namespace morvik::jni {

inline constexpr StaticClass<"com/korvi/morvik/fx/FxAnimationPlaybackInfo"> javaAnimationPlaybackInfo;

// NotSet and Stopped are the ends of the accepted range, so a mode added beyond either needs its
// bound moved here.
template <>
struct TypeMarshal<tilano::AnimationPlayMode::Enum>
    : RangeCheckedMarshal<tilano::AnimationPlayMode::Enum, tilano::AnimationPlayMode::NotSet,
                          tilano::AnimationPlayMode::Stopped, "Unknown FxAnimationPlayMode"> {};

template <>
struct TypeMarshal<fx::FxAnimationBundleAddMode::Enum>
    : RangeCheckedMarshal<fx::FxAnimationBundleAddMode::Enum, fx::FxAnimationBundleAddMode::None,
                          fx::FxAnimationBundleAddMode::Stretch, "Unknown FxAnimationBundleAddMode"> {};

template <>
struct TypeMarshal<fx::FxAnimationPlaybackInfo> {
    using JavaForm = Object<javaAnimationPlaybackInfo>;

    // The order and types of these arguments have to match a constructor of the Java class.
    static JavaForm Marshal(const fx::FxAnimationPlaybackInfo& info) {
        return javaAnimationPlaybackInfo.NewInstance(info.m_animation, info.m_value, info.m_playMode, info.m_function,
                                                     info.m_action);
    }
};

}
