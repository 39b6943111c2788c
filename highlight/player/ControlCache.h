#pragma once

#include "highlight/controls/ZarvoSegment.h"
#include "highlight/controls/ZarvoTransition.h"
#include "highlight/script/ScriptEvents.h"

#include <functional>

namespace morvik::zarvo {

// Names one appearance of a control in a script. A segment has the same key in its own event and in the transitions
// on both sides of it.
struct ControlKey {
    static ControlKey OfSegment(const ScriptSegment& segment);
    static ControlKey OfTransition(const ContentEvent& event);

    bool operator==(const ControlKey&) const = default;

    uint32_t hash = 0;
};

// The segments and transitions that are on screen or have been prepared. A control that leaves the cache is stopped,
// emptied and taken out of its container. On the render thread, after the frame's update.
class ControlCache {
public:
    // Both are null when it has none.
    Ref<ZarvoSegment> getLoadedSegment(const ScriptSegment& segment) const;
    Ref<ZarvoTransition> getLoadedTransition(const ContentEvent& event) const;

    // Those on screen and those that are prepared.
    List<Ref<ZarvoSegment>> GetSegments() const;

    // Enters the control, or else its backup, under that key. Null when both are in the cache already.
    Ref<ZarvoBase> GetFreshControl(const Ref<ZarvoBase>& control, ControlKey key, int32_t eventIndex);

    // Keeps what this event and later ones need.
    void ReleaseOldControls(const ContentEvent& event, int32_t eventIndex);
    void ReleaseAll();

private:
    struct ControlEntry {
        ControlKey key;
        Ref<ZarvoBase> control;
        int32_t eventIndex = 0;  // of the event that first needed it
    };

    Ref<ZarvoBase> Find(ControlKey key) const;
    bool Contains(const ZarvoBase* control) const;
    void ReleaseIf(const std::function<bool(const ControlEntry&)>& isOld);

    std::vector<ControlEntry> m_entries;  // a handful
};

}
