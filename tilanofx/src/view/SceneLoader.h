#pragma once

#include "content/AssetFile.h"
#include "core/threads/Mutex.h"
#include "jni/WeakRef.h"
#include "object/ControlAttributes.h"
#include "object/FxObject.h"
#include "scene/timeline/Timeline.h"
#include "view/ControlRecorder.h"

namespace morvik::fx {

// Reads a scene file for one scene, in two halves. PreLoad does the slow work on any thread; Load, under the host
// lock, announces the controls that the file asks for, and the scene creates them.
class SceneLoader : public NativeWeakIdReferencedBase, public tilano::ITraceable {
public:
    // `parent` is the control of the nearest node around this one that has got any, or null. The handler stores the
    // control that it makes in `control`.
    using ControlEvent = event<void(const Ref<FxObject>& parent, const Ref<tilano::Node>& node, const Guid& typeId,
                                    const ControlAttributes& attributes, Ref<FxObject>& control)>;

    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxSceneLoader"> s_javaWrapperClass{};

    // None of them reads anything yet.
    static Ref<SceneLoader> CreateInstance(const String& path);
    static Ref<SceneLoader> CreateInstance(const tilano::AssetManagerObject& assetManager, const String& path);
    // Over a timeline that is in memory already; the path only names it.
    static Ref<SceneLoader> CreateInstance(const String& path, const Ref<tilano::Timeline>& timeline,
                                           bool resetTimeline);

    // A file name with capitals is also tried in lower case. After one success it does nothing.
    bool PreLoad();
    // Pre-loads, then raises m_controlLoaded for each record in the order of the file. Only the first call raises.
    bool Load();
    // The same with m_controlUpdated, after the timeline that the loader was given has been read anew from the path.
    bool Reload();

    Ref<tilano::Timeline> GetRootTimeline() const;
    // Of the file that was found.
    String GetPath() const;

    void Emit(tilano::MemoryTracer* tracer) override;

    ControlEvent m_controlLoaded;
    ControlEvent m_controlUpdated;
    // Raised by Reload with the root, when that asks for no control.
    event<void(const Ref<tilano::Node>&)> m_controlCleared;

protected:
    SceneLoader(const tilano::AssetManagerObject& assetManager, const String& path,
                const Ref<tilano::Timeline>& timeline, bool resetTimeline);

private:
    bool ReplayTimeline();
    bool LoadFile();
    bool TryLoadFile(const String& path);
    List<ControlEntry> TakeEntries();

    const jni::WeakRef<tilano::AssetManagerObject> m_assetManager;
    const bool m_resetTimeline;

    mutable Mutex m_mutex;  // guards the rest; comes after the host lock
    String m_path;
    Ref<tilano::Timeline> m_timeline;
    List<ControlEntry> m_controlEntries;
    bool m_loaded = false;
    bool m_reloading = false;
};

}
