/*
 * Keeps account of the segment and transition controls in use, each under a hash key and the index
 * of the event that first needed it. GetFreshControl enters a control, the getLoaded methods find
 * it again by key, and ReleaseOldControls clears what the script has moved past. A control is
 * entered at most once at a time, which Contains checks by pointer.
 */
#include "highlight/player/ControlCache.h"

#include <algorithm>

namespace morvik::zarvo {

namespace {

using Container = fx::controls::FxSceneContainer;

constexpr uint32_t kHashFactor = 31;

uint32_t Hash(const std::string& text) {
    return static_cast<uint32_t>(std::hash<std::string>()(text));
}

// A transition needs three entries: itself and the segments on both sides. Once the incoming
// segment's own event begins, its key is unchanged, so it stays while the other two may go.
bool Needs(const ContentEvent& event, ControlKey key) {
    if (event.eventType == ContentEvent::TRANSITION) {
        return key == ControlKey::OfTransition(event) || key == ControlKey::OfSegment(event.from) ||
               key == ControlKey::OfSegment(event.to);
    }
    return key == ControlKey::OfSegment(event.segment);
}

// The reset of a segment reaches its content slots.
void ClearControl(ZarvoBase& control) {
    if (auto* transition = fx::fx_cast<ZarvoTransition>(&control)) {  // its incoming segment plays on
        // Both sides are emptied before StopDescendants, which would otherwise reach the incoming
        // segment and stop it.
        for (const Ref<Container>& side : {transition->GetFromContainer(), transition->GetToContainer()}) {
            if (side) {
                side->RemoveScene();
            }
        }
    }
    control.StopDescendants();
    control.Reset();
    if (const Ref<Container> container = fx::fx_cast<Container>(control.GetParent_HostLocked())) {
        container->RemoveScene();
    }
}

}

ControlKey ControlKey::OfSegment(const ScriptSegment& segment) {
    uint32_t hash = Hash(segment.segmentName);
    for (const auto& item : segment.mediaItems) {
        hash = hash * kHashFactor + Hash(item->getFilename());
    }
    // With hashes 5 for the name and 7 for a single file, and a start at 1000 ms, the steps are 5
    // * 31 + 7 = 162 and 162 * 31 + 1000 = 6022. The start time tells repeats of a segment apart.
    return {hash * kHashFactor + segment.globalStartTimeMs};
}

ControlKey ControlKey::OfTransition(const ContentEvent& event) {
    const uint32_t hash = Hash(event.transitionEventName) * kHashFactor + OfSegment(event.from).hash;
    return {hash * kHashFactor + OfSegment(event.to).hash};
}

Ref<ZarvoSegment> ControlCache::getLoadedSegment(const ScriptSegment& segment) const {
    return fx::fx_cast<ZarvoSegment>(Find(ControlKey::OfSegment(segment)));
}

Ref<ZarvoTransition> ControlCache::getLoadedTransition(const ContentEvent& event) const {
    return fx::fx_cast<ZarvoTransition>(Find(ControlKey::OfTransition(event)));
}

List<Ref<ZarvoSegment>> ControlCache::GetSegments() const {
    List<Ref<ZarvoSegment>> segments;
    for (const ControlEntry& entry : m_entries) {
        if (const Ref<ZarvoSegment> segment = fx::fx_cast<ZarvoSegment>(entry.control)) {
            segments.push_back(segment);
        }
    }
    return segments;
}

Ref<ZarvoBase> ControlCache::Find(ControlKey key) const {
    const auto entry = std::ranges::find(m_entries, key, &ControlEntry::key);
    return entry == m_entries.end() ? nullptr : entry->control;
}

bool ControlCache::Contains(const ZarvoBase* control) const {
    return std::ranges::any_of(m_entries, [control](const auto& entry) { return entry.control.get() == control; });
}

// Does not look for the key, so a caller that wants to reuse a control asks the getLoaded methods
// first.
Ref<ZarvoBase> ControlCache::GetFreshControl(const Ref<ZarvoBase>& control, ControlKey key, int32_t eventIndex) {
    for (const Ref<ZarvoBase>& candidate : {control, control->GetBackupControl()}) {
        if (candidate && !Contains(candidate)) {
            m_entries.push_back({key, candidate, eventIndex});
            return candidate;
        }
    }
    return nullptr;
}

void ControlCache::ReleaseOldControls(const ContentEvent& event, int32_t eventIndex) {
    // At event 5, an unneeded entry from event 4 goes, but one prepared for event 6 stays.
    ReleaseIf([&](const ControlEntry& entry) { return entry.eventIndex < eventIndex && !Needs(event, entry.key); });
}

void ControlCache::ReleaseAll() {
    ReleaseIf([](const ControlEntry&) { return true; });
}

// Asking for a key may throw, as it asks the application's items. Then nothing has changed.
void ControlCache::ReleaseIf(const std::function<bool(const ControlEntry&)>& isOld) {
    std::vector<ControlEntry> old;
    std::vector<ControlEntry> kept;
    for (const ControlEntry& entry : m_entries) {
        (isOld(entry) ? old : kept).push_back(entry);
    }
    // The old controls leave the cache before they are cleared; the list of old entries keeps them
    // alive until then.
    m_entries = std::move(kept);
    for (const ControlEntry& entry : old) {
        ClearControl(*entry.control);
    }
}

}
