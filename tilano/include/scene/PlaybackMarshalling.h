#pragma once

// The numbers from Java that name a playback mode or an easing are checked. jni/JObject.h includes this header, so that
// no native can convert them unchecked.

#include "jni/CoreMarshalling.h"
#include "scene/Interpolate.h"
#include "scene/PlaybackMode.h"

namespace morvik::jni {

// Java also passes the two further modes of an animation in this type.
template <>
struct TypeMarshal<tilano::PlaybackMode::Enum>
    : RangeCheckedMarshal<tilano::PlaybackMode::Enum, tilano::AnimationPlayMode::NotSet,
                          tilano::AnimationPlayMode::Stopped, "Unknown playback mode"> {};

template <>
struct TypeMarshal<tilano::Interpolate::Function>
    : RangeCheckedMarshal<tilano::Interpolate::Function, tilano::Interpolate::NoEasing,
                          tilano::Interpolate::FunctionCount - 1, "Unknown interpolation function type"> {};

}
