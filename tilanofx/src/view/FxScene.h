#pragma once

#include "object/FxTimelineControl.h"
#include "view/SceneLoader.h"

namespace morvik::fx {

// The timeline control of a whole scene file, with the controls that the file asks for as its descendants. It is shown
// by the view or the container that it is a child of.
//
// Any thread may call it, and waits for the render thread, except for the last group.
class FxScene : public FxType<FxScene, FxTimelineControl> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxScene, u"morvik::fx::FxScene"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxScene"> s_javaWrapperClass{};

    // An empty scene.
    static Ref<FxScene> CreateInstance(FxObject* parent = nullptr);
    // A loaded scene without a parent; null when it does not load.
    static Ref<FxScene> Create(const Ref<SceneLoader>& loader, bool visible);
    static Ref<FxScene> Create(const String& path, bool visible);
    // The same over a copy of a loaded timeline, which nothing may change meanwhile.
    static Ref<FxScene> Clone(const String& fileName, const Ref<tilano::Timeline>& timeline, bool visible);
    ~FxScene() override;

    // False also for a scene that is loaded already.
    bool Load(const Ref<SceneLoader>& loader, bool visible);
    bool Load(const String& path, bool visible);
    // Lets go of the timeline. The controls hear of it a little later, and stay until the next Load.
    void Unload();
    // Takes the scene from its parent, and from Java together with all its controls, whose animations end. It unloads
    // when its last reference goes.
    void DestroyScene();

    // As GetDescendant.
    Ref<FxControl> FindControl(const String& name) const;
    // Empty while none is loaded.
    String GetLoadedFile() const;
    // Does not wait.
    bool IsFileLoaded() const { return m_fileLoaded; }

    // ---- Under the host lock

    // The frame of a scene that is a child of a view; `elapsed` is in seconds.
    void Update(tilano::GraphicsDevice& device, RealFloat elapsed);
    void Render(tilano::GraphicsDevice& device);
    void Process(tilano::GraphicsDevice* device) override;
    void Activate(const Ref<FxView>& view) override;
    // A guest is no part of the scene that it is shown in: it leaves that, and ends unless somebody else holds it.
    void OnPreUnload() override { LeaveParent_HostLocked(); }
    void Emit(tilano::MemoryTracer* tracer) override;

    // For the events of a loader that reads a part of this scene anew. A control whose type has changed is replaced.
    void OnControlUpdated(const Ref<FxObject>& parent, const Ref<tilano::Node>& node, const Guid& typeId,
                          const ControlAttributes& attributes, Ref<FxObject>& control);
    // Removes the node's control, unless that is a scene.
    void OnControlCleared(const Ref<tilano::Node>& node);

protected:
    explicit FxScene(FxObject* parent = nullptr);

private:
    bool LoadInternal(SceneLoader& loader, bool visible);
    void OnControlLoaded(const Ref<FxObject>& parent, const Ref<tilano::Node>& node, const Guid& typeId,
                         const ControlAttributes& attributes, Ref<FxObject>& control);
    Ref<FxObject> FindControlAround(FxView& view, tilano::Node& node) const;
    void LeaveParent_HostLocked();
    void Unload_HostLocked();
    void AddSceneToDebugHost();
    void RemoveSceneFromDebugHost();

    String m_fileName = u"";
    std::atomic<bool> m_fileLoaded = false;
    List<Ref<FxControl>> m_unloadedControls;  // the children that the last file left behind
};

}
