/*
 * Works out which frames a request covers and in which direction it runs. OverMarker and
 * OverPartOf turn a marker into a range, StartedAt settles the current-frame placeholders and the
 * sign of the speed, and SkippedToEnd collapses the settled range.
 */
#include "object/PlayRequest.h"

#include <cmath>

namespace morvik::fx {

using namespace tilano;

PlayRequest PlayRequest::OverMarker(const Marker& marker) const {
    return speed < 0 ? OverPartOf(marker, 1, 0) : OverPartOf(marker, 0, 1);
}

PlayRequest PlayRequest::OverPartOf(const Marker& marker, RealFloat from, RealFloat to) const {
    const auto first = static_cast<RealFloat>(marker.startFrame);
    const RealFloat span = static_cast<RealFloat>(marker.EndFrame()) - first;

    PlayRequest request = *this;
    request.markerName = marker.name;
    // For a marker from 10 to 30, the part from 0.25 to 0.5 covers frames 15 to 20.
    request.startFrame = first + span * from;
    request.endFrame = first + span * to;
    if (to < from) {
        request.speed = -std::abs(speed);
    }
    return request;
}

PlayRequest PlayRequest::StartedAt(RealFloat currentFrame) const {
    PlayRequest request = *this;
    request.startFrame = startFrame == kCurrentFrame ? currentFrame : startFrame;
    request.endFrame = endFrame == kCurrentFrame ? currentFrame : endFrame;
    // From 40 to 10 a speed of 2 becomes -2. Equal frames also give a negative speed.
    request.speed = request.startFrame < request.endFrame ? std::abs(speed) : -std::abs(speed);
    return request;
}

PlayRequest PlayRequest::SkippedToEnd() const {
    PlayRequest request = *this;
    // Needs a settled end, so StartedAt has to come first.
    request.startFrame = endFrame;
    request.frameDelay = 0;
    request.function = Interpolate::NoEasing;
    return request;
}

FxPlaybackInfo PlayRequest::Report(PlaybackResult::Enum result, RealFloat timelineSpeed) const {
    return {markerName, mode, timelineSpeed, function, result};
}

RealFloat ShareOf(RealFloat part, RealFloat total) {
    return total != 0 ? part / total : 0;
}

}
