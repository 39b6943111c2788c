/*
 * Reads a scene's timeline together with the entries for its controls, and later raises an event
 * for them. PreLoad fills m_timeline and m_controlEntries, either from the file or by replaying a
 * timeline that is there already. Load and Reload take the entries out and pass them to Announce,
 * which hands each handler the control made for the enclosing entry. Reload holds m_mutex while it
 * calls PreLoad and TakeEntries, which lock it too, so the mutex must let its holder lock it
 * again.
 */
#include "view/SceneLoader.h"

#include "content/Loading.h"
#include "core/diagnostics/Trace.h"
#include "core/io/Path.h"
#include "host/FxHost.h"
#include "host/HostUse.h"
#include "host/SpriteRelinkVisitor.h"
#include "host/ids/NativeIdReferenced.h"
#include "scene/FindNode.h"
#include "scene/LinkNode.h"
#include "settings/StyleSelector.h"
#include "view/FxResourceManager.h"

namespace morvik::fx {

using namespace tilano;

namespace {

// One scene is read at a time. It comes after the loader's own mutex.
Mutex& GlobalMutex() {
    // Never deleted, so that it can still be locked while static objects are being destroyed at
    // exit.
    static Mutex& s_globalMutex = *new Mutex;
    return s_globalMutex;
}

// A link stands for the timeline that has taken its place and its Guid. Null for a node that did not load.
Ref<Node> FindNodeToBind(Timeline& root, const Ref<Node>& node) {
    if (tilano_cast<LinkNode>(node) && !node->Guid.Value().IsNull()) {
        if (Ref<Timeline> target = FindNode<Timeline>(&root, node->Guid.Value())) {
            return target;
        }
    }
    List<Ref<Node>> chain;
    return node->GetParents(&root, chain) ? node : nullptr;
}

void Announce(Timeline& root, const List<ControlEntry>& entries, const SceneLoader::ControlEvent& event) {
    List<Ref<FxObject>> parents;  // for each entry, the parent of the controls within it
    for (const ControlEntry& entry : entries) {
        // An enclosing entry must come earlier in the list, as its parent slot is filled by then.
        const Ref<FxObject> parent = entry.enclosing ? parents[*entry.enclosing] : nullptr;
        Ref<FxObject> control;
        if (const Ref<Node> node = FindNodeToBind(root, entry.node)) {
            event(parent, node, entry.typeId, entry.attributes, control);
        }
        // Each entry adds one slot, even if no event was raised, or the indices would shift. An
        // entry without a control passes on its own parent: if B lies in A and C in B, and B gets
        // no control, C is announced with A's.
        parents.push_back(control ? control : parent);
    }
}

}

Ref<SceneLoader> SceneLoader::CreateInstance(const String& path) {
    return CreateInstance(AssetManagerObject(), path);
}

Ref<SceneLoader> SceneLoader::CreateInstance(const AssetManagerObject& assetManager, const String& path) {
    return MakeRef<NativeIdReferenced<SceneLoader>>(assetManager, path, nullptr, false);
}

Ref<SceneLoader> SceneLoader::CreateInstance(const String& path, const Ref<Timeline>& timeline, bool resetTimeline) {
    return MakeRef<NativeIdReferenced<SceneLoader>>(AssetManagerObject(), path, timeline, resetTimeline);
}

SceneLoader::SceneLoader(const AssetManagerObject& assetManager, const String& path, const Ref<Timeline>& timeline,
                         bool resetTimeline)
    : m_assetManager(assetManager), m_resetTimeline(resetTimeline), m_path(path), m_timeline(timeline) {}

Ref<Timeline> SceneLoader::GetRootTimeline() const {
    const AutoLock lock(m_mutex);
    return m_timeline;
}

String SceneLoader::GetPath() const {
    const AutoLock lock(m_mutex);
    return m_path;
}

// ---- Reading

bool SceneLoader::PreLoad() {
    const HostUse host;
    if (!host) {
        return false;
    }
    const AutoLock lock(m_mutex);
    // Tested under the mutex, so a second thread waits for the first and then finds the work done.
    // After a failure it stays false, and the next call tries again.
    if (!m_loaded) {
        StyleSelector::Instance().SetLoadSystemStyleSheet(true);
        FxHost::Instance().FinishAddingResources();
        const AutoLock globalLock(GlobalMutex());
        m_loaded = m_timeline ? ReplayTimeline() : LoadFile();
    }
    return m_loaded;
}

bool SceneLoader::ReplayTimeline() {
    // Must be there before the timeline is read, since its entries are taken as soon as the
    // reading is over.
    ControlRecorder recorder;
    if (m_reloading) {
        if (!ReloadTimeline(m_timeline, m_path, {}, /*prepare=*/true, /*applyLayout=*/true)) {
            return false;
        }
    } else {
        if (m_resetTimeline) {
            m_timeline->Reset();
        }
        m_timeline->Reload();
    }
    m_controlEntries = recorder.TakeEntries();
    return true;
}

bool SceneLoader::LoadFile() {
    const String lowerCasePath = FxResourceManager::WithLowerCaseName(m_path);
    // The second try is left out when the lower-case path is the same, so that a missing file is
    // not looked for twice.
    if (TryLoadFile(m_path) || (lowerCasePath != m_path && TryLoadFile(lowerCasePath))) {
        Debug::Trace(TraceLevel::Info, "[SceneLoader] PreLoad, load timeline=%s successful.\n", m_path);
        return true;
    }
    Debug::Trace(TraceLevel::Error, "[SceneLoader] PreLoad, failed to load timeline=%s\n", m_path);
    return false;
}

bool SceneLoader::TryLoadFile(const String& path) {
    ControlRecorder recorder;
    m_timeline = FxResourceManager::GetResourceManager()->LoadTimeline(path, m_assetManager.Get(), /*prepare=*/true,
                                                                       /*applyLayout=*/true);
    if (!m_timeline) {
        return false;
    }
    // The path that worked replaces the one asked for, and a later reload reads from it.
    m_path = path;
    m_controlEntries = recorder.TakeEntries();
    return true;
}

// ---- Announcing

bool SceneLoader::Load() {
    // Must be asked before PreLoad, which sets the root itself. It is also true for a loader that
    // was given its timeline.
    const bool wasReadAhead = GetRootTimeline() != nullptr;
    if (!PreLoad()) {
        return false;
    }
    const Ref<Timeline> root = GetRootTimeline();
    if (wasReadAhead) {
        SpriteRelinkVisitor visitor(/*onlyMissing=*/true);  // a library may have come meanwhile
        root->Accept(visitor);
    }
    // The handlers run without m_mutex here, unlike in Reload. Taking the entries is meant to
    // empty the list, on which a second Load and the test in Reload rely.
    Announce(*root, TakeEntries(), m_controlLoaded);
    return true;
}

bool SceneLoader::Reload() {
    const AutoLock lock(m_mutex);
    m_reloading = true;
    // After PreLoad alone the entries are still waiting, so they are used without a second read.
    // After Load the list is empty, m_loaded turns false and PreLoad reads again, as it also does
    // for a scene without controls.
    m_loaded = m_loaded && !m_controlEntries.empty();  // or they have been announced: read again
    if (!PreLoad()) {
        return false;
    }
    const List<ControlEntry> entries = TakeEntries();
    // Looks for an entry on the root itself; entries on nodes further down do not prevent the
    // clearing, which comes before the updates.
    if (std::ranges::none_of(entries,
                             [&](const ControlEntry& entry) { return entry.node.get() == m_timeline.get(); })) {
        m_controlCleared(m_timeline);
    }
    Announce(*m_timeline, entries, m_controlUpdated);
    return true;
}

List<ControlEntry> SceneLoader::TakeEntries() {
    const AutoLock lock(m_mutex);
    return std::move(m_controlEntries);
}

void SceneLoader::Emit(MemoryTracer* tracer) {
    const AutoLock lock(m_mutex);
    tracer->EmitAllocation(sizeof(*this) + m_controlEntries.size() * sizeof(ControlEntry), MemoryType::Control);
    tracer->EmitAllocation(m_path, MemoryType::Control);
    for (const ControlEntry& entry : m_controlEntries) {
        EmitAttributes(entry.attributes, *tracer);
    }
}

}
