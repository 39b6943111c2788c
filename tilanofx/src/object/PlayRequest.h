#pragma once

#include "object/FxPlaybackInfo.h"
#include "scene/Marker.h"

namespace morvik::fx {

// What a timeline control is asked to play. A plain value; every operation gives a changed copy.
struct PlayRequest {
    // As a start or an end: wherever the timeline is when the request runs.
    static constexpr RealFloat kCurrentFrame = -1;
    // Has no end action, so such a request never completes.
    static constexpr auto kModeNotSet = static_cast<tilano::PlaybackMode::Enum>(tilano::AnimationPlayMode::NotSet);

    String markerName = u"";
    RealFloat startFrame = 0;
    RealFloat endFrame = 0;
    tilano::PlaybackMode::Enum mode = kModeNotSet;
    RealFloat speed = 0;
    bool notifyOnComplete = false;
    RealFloat frameDelay = 0;  // is waited before every pass through the range
    tilano::Interpolate::Function function = tilano::Interpolate::NoEasing;

    // Over all frames of the marker; from the last to the first when the speed is negative.
    PlayRequest OverMarker(const tilano::Marker& marker) const;
    // Over a part of the marker, where 0 is its first frame and 1 its last.
    PlayRequest OverPartOf(const tilano::Marker& marker, RealFloat from, RealFloat to) const;
    // As it runs on a timeline that stands at that frame. The range alone decides the sign of the speed.
    PlayRequest StartedAt(RealFloat currentFrame) const;
    // Lands on its end frame at once.
    PlayRequest SkippedToEnd() const;

    FxPlaybackInfo Report(tilano::PlaybackResult::Enum result, RealFloat timelineSpeed) const;
};

// The share of `total` that `part` is; 0 when there is no total.
RealFloat ShareOf(RealFloat part, RealFloat total);

}
