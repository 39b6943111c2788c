// The animations that a timeline control hands out.

#include "object/FxTimelineControl.h"

#include "animation/FxControlsAnimation.h"
#include "animation/FxTimelineAnimation.h"

namespace morvik::fx {

// The check comes before the map is touched, because operator[] would leave an empty entry for an
// unknown name. A known marker gets one animation, which later calls for the same name return
// again.
Ref<FxTimelineAnimation> FxTimelineControl::GetTimelineAnimationByMarkerName(const String& name) {
    return CallAndWait(Rule::HostLock, [&]() -> Ref<FxTimelineAnimation> {
        if (!ContainsMarker(name)) {
            return nullptr;
        }
        // A reference into the map, so the assignment below stores the new animation there.
        Ref<FxTimelineAnimation>& animation = m_timelineAnimations[name];
        if (!animation) {
            animation = FxTimelineAnimation::CreateAnimation(this, name);
        }
        return animation;
    });
}

Ref<FxControlsAnimation> FxTimelineControl::CreateControlAnimation(RealFloat duration, const String& markerName) {
    return CallAndWait(Rule::HostLock, [&] {
        AnimationParameters parameters;
        parameters.SetDuration(duration);
        parameters.AddSetMarker(this, markerName);
        for (const Ref<FxControl>& child : GetChildrenByType_HostLocked<FxControl>(kChildrenOnly)) {
            parameters.AddControl(child);
        }
        const Ref<FxControlsAnimation> animation = FxControlsAnimation::CreateAnimation();
        // The caller gets null when BeginAnimation turns the parameters down, so the result needs
        // a check before use.
        return animation->BeginAnimation(parameters) ? animation : nullptr;
    });
}

}
