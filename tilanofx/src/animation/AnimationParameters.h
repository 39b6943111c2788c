#pragma once

#include "animation/IFxAnimationEndPoint.h"
#include "view/FxScene.h"

namespace morvik::fx {

// The change that a controls animation makes, and the controls that are to glide to where it puts them. A plain value.
struct AnimationParameters {
    struct MappedScene {
        Ref<FxScene> scene;
        Ref<IFxAnimationEndPoint> from;
        Ref<IFxAnimationEndPoint> to;
    };

    struct MarkerJump {
        Ref<FxTimelineControl> control;
        String markerName;
        std::optional<RealFloat> frameBefore = {};  // once it has jumped
    };

    // It glides if its node is a timeline.
    void AddControl(const Ref<FxControl>& control) { m_controls.push_back(control); }
    // The scene changes places, and glides. Neither end point may be null.
    void AddMappedScene(const Ref<FxScene>& scene, const Ref<IFxAnimationEndPoint>& from,
                        const Ref<IFxAnimationEndPoint>& to) {
        m_mappedScenes.push_back({scene, from, to});
    }
    // The control jumps to the marker's first frame.
    void AddSetMarker(const Ref<FxTimelineControl>& control, const String& markerName) {
        m_markerJumps.push_back({control, markerName});
    }
    void SetDuration(RealFloat seconds) { m_duration = seconds; }
    void Clear() { *this = {}; }

    List<Ref<FxControl>> m_controls;
    List<MappedScene> m_mappedScenes;
    List<MarkerJump> m_markerJumps;
    RealFloat m_duration = 0;
};

}
