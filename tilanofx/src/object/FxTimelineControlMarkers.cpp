// Looking markers up from any thread.

#include "object/FxTimelineControl.h"

namespace morvik::fx {

using namespace tilano;

// Gives a copy, which stays valid after the mutex is released. DeleteMarkerCache may run between
// filling and locking, so the cache is tested again, and an empty answer can mean either no such
// marker or no cache.
std::optional<Marker> FxTimelineControl::GetMarker(const String& name) const {
    PopulateMarkerCache();
    const AutoLock lock(m_markerMutex);
    if (m_markerCache) {
        for (const Marker& marker : *m_markerCache) {
            if (IsSameName(marker.name, name)) {
                return marker;
            }
        }
    }
    return std::nullopt;
}

// In seconds: a marker of 90 frames at 30 frames per second gives 3. An unknown marker or a frame
// rate of 0 gives 0.
RealFloat FxTimelineControl::GetDuration(const String& name) const {
    return Ask(0.0f, [&](const Timeline& timeline) {
        const std::optional<Marker> marker = GetMarker(name);
        return marker ? ShareOf(static_cast<RealFloat>(marker->length), timeline.FramesPerSecond.Value()) : 0;
    });
}

// The mutex is not held during the wait: the render thread needs it to fill the cache.
void FxTimelineControl::PopulateMarkerCache() const {
    // The lock lives to the end of this if statement and so is released before the wait below.
    if (const AutoLock lock(m_markerMutex); m_markerCache) {
        return;
    }
    CallAndWait(Rule::HostLock, [this] {
        // Without a timeline the cache stays unset, and the next lookup tries again.
        if (const Ref<Timeline> timeline = GetTimeline()) {
            const AutoLock lock(m_markerMutex);
            m_markerCache = timeline->Markers.Value();
        }
    });
}

void FxTimelineControl::DeleteMarkerCache() {
    const AutoLock lock(m_markerMutex);
    m_markerCache.reset();
}

}
