#pragma once

#include "controls/FxContainerBase.h"
#include "view/FxScene.h"

namespace morvik::fx::controls {

// A slot in a scene that shows another scene, or any node control, in the middle of its area. What it hosts is its
// first child that is a node control; whatever is put in takes that one's place.
//
// Any thread may call it, and waits for the render thread, except for the last group.
class FxSceneContainer : public FxType<FxSceneContainer, FxContainerBase> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxSceneContainer, u"morvik::fx::FxSceneContainer"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/controls/FxSceneContainer"> s_javaWrapperClass{};

    // The attribute with the path of the scene that it hosts after loading and after every Reset.
    static constexpr String kDefaultScene = u"Default Scene";
    // The key of the preview state with the path of the scene to show.
    static constexpr String kPreviewScene = u"SCENE";

    static Ref<FxSceneContainer> CreateInstance(FxObject* parent);

    // Both take it from wherever it is shown now.
    void SetScene(const Ref<FxScene>& scene) { SetNodeControl(scene); }
    void SetNodeControl(const Ref<FxNodeControl>& control);
    // The scene that it hosts, not the one that it is in. Null when it hosts none.
    Ref<FxScene> GetScene() const;
    void RemoveScene();
    // To the middle of a timeline control, unless that lies in the scene itself. Any other target leaves the scene
    // without a parent.
    void MoveScene(const Ref<FxObject>& target);

    // Takes the scene from the container that hosts it; the animation has it glide here in so many seconds. Null for a
    // scene that no container hosts, or that this one lies in.
    Ref<FxControlsAnimation> CreateControlAnimation(RealFloat duration, const Ref<FxScene>& scene);
    using FxTimelineControl::CreateControlAnimation;

    // Many changes with no frame between them. Null containers, and those past the end of the second list, are skipped.
    static void BatchSetScenes(const List<Ref<FxSceneContainer>>& containers, const List<Ref<FxScene>>& scenes);
    static void BatchRemoveScenes(const List<Ref<FxSceneContainer>>& containers);
    static void BatchMoveScenes(const List<Ref<FxSceneContainer>>& containers, const List<Ref<FxObject>>& targets);

    // ---- Under the host lock

    void AddChildNode_HostLocked(const Ref<FxNodeControl>& child) override;
    void RemoveChildNode_HostLocked(const Ref<FxNodeControl>& child) override;
    Ref<IFxAnimationEndPoint> GetAnimationEndPointByChild(const Ref<FxNodeControl>& child) override;

    bool OnLoad(const ControlAttributes& attributes) override;
    void PostLoad() override;
    void OnUnload() override;
    // Leaves it with its default scene, or empty.
    void Reset() override;
    bool SetPreviewState(const ControlAttributes& state) override;
    void Emit(tilano::MemoryTracer* tracer) override;

protected:
    explicit FxSceneContainer(FxObject* parent = nullptr) : FxType(parent) {}
    ~FxSceneContainer() override;

private:
    Ref<FxNodeControl> GetHostedControl() const;
    void SetScene_Inner(const Ref<FxNodeControl>& control);
    void RemoveScene_Inner();
    void MoveScene_Inner(const Ref<FxObject>& target);
    bool IsGrown() const;
    void PlaceInMiddle(const FxNodeControl& control);
    void OnLaidOut(const Vector3& growth);
    void StopListening();
    bool HostSceneFile(const String& path);

    String m_defaultScenePath;
    bool m_placedInGrownArea = false;  // layout had changed the area when the hosted control came
};

}
