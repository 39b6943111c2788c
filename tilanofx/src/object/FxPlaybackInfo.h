#pragma once

#include "core/math/RealFloat.h"
#include "core/text/StringEncoded.h"
#include "scene/Interpolate.h"
#include "scene/PlaybackMode.h"

namespace morvik::tilano {

// Java gets these numbers.
struct PlaybackResult {
    enum Enum : int32_t { Completed = 1, Stopped = 2 };
};

}

namespace morvik::fx {

// Says that a timeline control's request has come to an end of its range, or was stopped on the way.
struct FxPlaybackInfo {
    String m_markerName;  // empty when frames were played
    tilano::PlaybackMode::Enum m_playbackMode = tilano::PlaybackMode::Once;
    RealFloat m_playbackSpeed = 0;  // with which it goes on: a ping-pong has turned round by now
    tilano::Interpolate::Function m_function = tilano::Interpolate::NoEasing;
    tilano::PlaybackResult::Enum m_result = tilano::PlaybackResult::Completed;
};

}
