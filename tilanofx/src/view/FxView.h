#pragma once

#include "content/AssetFile.h"
#include "core/callables/function.h"
#include "core/math/Color.h"
#include "jni/WeakRef.h"
#include "object/ControlAttributes.h"
#include "object/FxObject.h"
#include "object/ObjectName.h"
#include "view/FxViewConfiguration.h"
#include "view/ViewSurface.h"
#include "view/input/SensorRouter.h"
#include "view/input/TouchRouter.h"

namespace morvik::tilano {
class GraphicsDevice;
class NodeVisitor;
class Timeline;
class TransformNode;
}

namespace morvik::fx {

class FxNodeControl;
class FxScene;
class PerfOverlay;
class SceneLoader;

// The numbers are the Java side's.
struct SoundEffectConstants {
    enum Enum : int32_t { Click, NavigationLeft, NavigationUp, NavigationRight, NavigationDown };
};

// One rendering surface of the host, and the root of the scenes that are drawn on it. Touches and sensor values reach
// their controls through it.
//
// Any thread may call it, except where a comment asks for the host lock.
class FxView : public FxType<FxView, FxObject> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxView, u"morvik::fx::FxView"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxViewObject"> s_javaWrapperClass{};

    // The part of the application's user interface that shows the view.
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxView"> s_javaViewClass{};
    using JavaView = jni::Object<s_javaViewClass>;

    // A hosted view that renders as soon as it has a surface; null when the host refuses it. Views have no parent.
    static Ref<FxView> CreateInstance(FxObject* parent = nullptr);
    ~FxView() override;

    // Unloads the scenes and takes the view off the host. The destructor and the host's shutdown call it.
    void Dispose();

    // ---- The Java side

    // The Java view is not kept alive, and may be empty. Whoever sets one counts as the UI thread from then on.
    void SetFxJavaView(const JavaView& javaView);
    // Gives the whole library the application's settings and resources, and this view its thresholds. Waits.
    void SetJavaContext(const tilano::ContextObject& context);
    // Without a context they are the built-in ones.
    void InitGestureThresholds(const tilano::ContextObject& context);
    GestureThresholds GetGestureThresholds() const;
    void PlaySoundEffect(SoundEffectConstants::Enum effect);

    // ---- The surface. These wait for the render thread.

    void SetSurface(const ViewSurface& surface);
    ViewSurface GetSurface() const;
    // Keeps the format and the sizes.
    void ReleaseSurface();
    // Whether there is a valid window with sizes above 0.
    bool HasSurface() const;
    // Returns when the render thread has passed over the views once more; under the host lock, at once.
    void WaitRendering() const;

    // ---- These do not wait.

    void PauseRendering();
    void ResumeRendering();
    bool IsRendering() const { return m_rendering; }
    void TrimMemory();

    // ---- Scenes (FxViewScenes.cpp). These wait.

    // Loads a scene and makes it the last child. Null when it does not load.
    Ref<FxScene> CreateScene(const Ref<SceneLoader>& loader, bool visible);
    Ref<FxScene> CreateScene(const String& path, bool visible);
    // False, and nothing changes, for a scene that has a parent.
    bool AddScene(FxScene& scene);
    void RemoveScene(FxScene& scene);
    // Adds a file's assets to those that all scenes share.
    bool LoadLibraries(const String& path);

    // Reads a timeline anew from its file. The scene that it lies in brings its controls up to date.
    bool UpdateTimeline(const Ref<SceneLoader>& loader);
    bool UpdateTimeline(const Ref<tilano::Timeline>& timeline, const String& path);
    // Has the control show what the authoring tool wants to preview.
    bool UpdateContent(const Ref<FxNodeControl>& control, const ControlAttributes& state);
    // The control that is bound to the node, or null.
    Ref<FxNodeControl> FindControlByNode(const tilano::Node* node) const;

    // ---- Touches and sensors (FxViewInput.cpp)

    // The location is in pixels of the Java view. The controls hear of it after the next frame is drawn.
    void OnTouch(int pointerId, TouchEvent::Enum event, const Vector2& location);
    // The control hears the strokes that begin on the node, by default its own. Does not wait.
    void AddTouchHandler(FxControl* control, const Ref<tilano::Node>& node);
    void AddTouchHandler(FxNodeControl* control);
    // A stroke that the control is in the middle of is cancelled for it. Waits.
    void RemoveTouchHandler(FxControl* control, const Ref<tilano::Node>& node);
    void RemoveTouchHandler(FxNodeControl* control);
    // Tells the strokes under way that the control's touch filter has changed. Does not wait.
    void SetTouchFilterForNodeControl(const Ref<FxNodeControl>& control, bool enable);
    // Where a touch would have to be to reach that place of the node's scene. Under the host lock.
    Vector3 FindTouchLocation(const tilano::TransformNode& node, const Vector3& place) const;

    // The handlers run inside this call.
    void OnSensor(SensorType::Enum type, const Vector3& value) { m_sensors.Update(type, value); }
    void AddSensorHandler(FxControl* control, SensorType::Enum type) { m_sensors.AddHandler(control, type); }
    void RemoveSensorHandler(FxControl* control, SensorType::Enum type) { m_sensors.RemoveHandler(control, type); }

    // For a control's destructor: no view calls it again, not even to cancel a stroke.
    static void ForgetControl_HostLocked(const FxControl* control);

    // ---- Under the host lock

    // A frame, as the host runs it. `frameTime` is in seconds.
    virtual void Update(tilano::GraphicsDevice& device, RealFloat frameTime);
    // Just before a frame is drawn, when requests to timelines take effect at once.
    virtual void PreRender(tilano::GraphicsDevice& /*device*/) {}
    void Render(tilano::GraphicsDevice& device);
    void Process(tilano::GraphicsDevice* device) override;
    // After a frame that was drawn.
    void RefreshPerfText();

    // Whether the node lies in one of its scenes.
    bool Shows(const tilano::Node& node) const;
    // The nodes of its scenes that are drawn, each before those that cover it. The device must have the view's sizes.
    List<const tilano::Node*> ListDrawnNodes(tilano::GraphicsDevice& device) const;
    // Whether time passes in that scene while the view renders.
    virtual bool IsMoving(const tilano::Node& timeline) const { return Shows(timeline); }
    void Accept(tilano::NodeVisitor& visitor);
    bool FadeDescendantTextLabels() const override { return true; }
    void Emit(tilano::MemoryTracer* tracer) override;

    bool IsFirstFrame() const { return m_firstFrame; }
    void ClearFirstFrame() { m_firstFrame = false; }
    // For a view whose frames are counted: only a fixed step moves it on and draws it, whatever else wakes the host.
    bool FollowsStepsOnly() const { return m_followsStepsOnly; }
    void SetFollowsStepsOnly(bool stepsOnly) { m_followsStepsOnly = stepsOnly; }
    const Color& GetClearColor() const { return m_clearColor; }
    void SetClearColor(const Color& color);
    // The folder for the shader cache. It counts only for the view that the device is created for.
    const String& GetDeviceCachePath() const { return m_deviceCachePath; }
    void SetDeviceCachePath(const String& path) { m_deviceCachePath = path; }
    // What the live preview calls the view.
    String GetName() const override { return m_name.Get(); }
    void SetName(const String& name) { m_name.Set(name); }

    // Set while the view is hosted.
    function<void(FxView*)> m_onRenderStateChanged;
    function<void(FxView*)> m_onSurfaceChanged;

protected:
    // The view is neither hosted nor rendering yet.
    FxView();

private:
    // Hosted or not. Guarded by the host lock.
    static List<FxView*>& AllViews();

    void SetRendering(bool rendering);
    void ProcessTouch(tilano::GraphicsDevice& device);
    List<Ref<FxScene>> GetScenes_HostLocked() const;
    Ref<FxScene> FindSceneAround_HostLocked(const Ref<tilano::Timeline>& timeline) const;
    bool UpdateTimeline_HostLocked(SceneLoader& loader);
    void InitializePerfText();

    std::atomic<bool> m_rendering = false;
    ObjectName m_name;
    TouchRouter m_touches{*this};
    SensorRouter m_sensors;

    mutable Mutex m_javaMutex;  // guards these two; nothing else is taken under it
    jni::WeakRef<JavaView> m_javaView;
    GestureThresholds m_thresholds;

    // All below is guarded by the host lock.
    ViewSurface m_surface;
    Color m_clearColor = Color::None;
    String m_deviceCachePath;
    bool m_firstFrame = true;
    bool m_followsStepsOnly = false;
    std::unique_ptr<PerfOverlay> m_perfOverlay;  // null while it is off
};

}
