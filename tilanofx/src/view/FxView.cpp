/*
 * Keeps one view alive between the Java side, the host and the scenes that are its children. Calls
 * from outside reach the render thread as jobs: those that wait hand back a finished change, while
 * pausing, resuming and trimming are only posted. The frame calls, such as Update, Render and
 * Process, count on the host lock being held already and walk the child scenes in turn. The Java
 * view and the thresholds have a small mutex of their own, so reading them never waits for a
 * frame. Changes of surface or render state are stored first and then reported through the two
 * callbacks.
 */
#include "view/FxView.h"

#include "core/diagnostics/Trace.h"
#include "graphics/GraphicsDevice.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "host/HostUse.h"
#include "host/ids/NativeIdReferenced.h"
#include "jni/JObject.h"
#include "jni/JavaCallbackScope.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"
#include "view/FxScene.h"
#include "view/perf/PerfOverlay.h"

#include <algorithm>

namespace morvik::fx {

namespace {

const TypeRegistration<FxView> registration;

void TraceThresholds(const GestureThresholds& thresholds) {
    constexpr auto kLevel = TraceLevel::Debug;
    Debug::Trace(kLevel, "[FxView] InitGestureThresholds, m_longPressTimeoutMs=%d\n", thresholds.longPressTimeoutMs);
    Debug::Trace(kLevel, "[FxView] InitGestureThresholds, m_scaledTouchSlop=%d\n", thresholds.scaledTouchSlop);
    Debug::Trace(kLevel, "[FxView] InitGestureThresholds, m_tapTimeoutMs=%d\n", thresholds.tapTimeoutMs);
    Debug::Trace(kLevel, "[FxView] InitGestureThresholds, m_doubleTapTimeoutMs=%d\n", thresholds.doubleTapTimeoutMs);
    Debug::Trace(kLevel, "[FxView] InitGestureThresholds, m_swipeMinVelocity=%d\n", thresholds.swipeMinVelocity);
}

}

// The view must be hosted before it resumes, because the host's callbacks are set only while it is
// hosted and the resume job reports through one. A refused view ends on return; its Dispose then
// finds it not hosted and removes nothing. The host use is declared first, so it outlasts the
// local reference to the view.
Ref<FxView> FxView::CreateInstance(FxObject* /*parent*/) {
    const HostUse host;
    const Ref<FxView> view = MakeRef<NativeIdReferenced<FxView>>();
    if (!host || !FxHost::Instance().AddView(view)) {
        return nullptr;
    }
    view->ResumeRendering();
    view->InitializePerfText();
    return view;
}

// An empty context makes no Java call here and just stores the built-in thresholds. The list takes
// a plain pointer, which keeps nothing alive; the destructor has to take it off again.
FxView::FxView() {
    InitGestureThresholds({});
    AutoHostLock lock;
    AllViews().push_back(this);
}

FxView::~FxView() {
    Dispose();
    AllViews().Remove(this);
}

// The list is never destroyed, so a view that ends while the process shuts down can still remove
// itself.
List<FxView*>& FxView::AllViews() {
    static auto& views = *new List<FxView*>;
    return views;
}

// May run twice, once at the host's shutdown and again in the destructor, so the steps have to
// tolerate an earlier run: the overlay may be null and the view may be off the host. The Java view
// is cleared before the host lock is taken. Scenes are unloaded here but stay children.
void FxView::Dispose() {
    CloseNativeWeakId();
    SetFxJavaView({});
    AutoHostLock lock;
    m_sensors.Clear();
    m_touches.Clear_HostLocked();
    PauseRendering();
    m_perfOverlay.reset();
    for (const auto& scene : GetScenes_HostLocked()) {
        scene->Unload();
    }
    if (FxHost& host = FxHost::Instance(); host.IsHosted(this)) {
        host.RemoveView(this);
    }
}

// An empty one is also set by whichever thread happens to close the view, which says nothing about the UI.
void FxView::SetFxJavaView(const JavaView& javaView) {
    if (javaView.IsSet()) {
        FxHost::Instance().SetJavaUiThread(Thread::CurrentId());
    }
    // Taken only after the call to the host, as nothing else may be locked under this mutex.
    AutoLock lock(m_javaMutex);
    m_javaView = javaView;
}

void FxView::SetJavaContext(const tilano::ContextObject& context) {
    Debug::Trace(TraceLevel::Debug, "FxHost::SetJavaContext(%p)\n", context.Get());
    FxHost::Instance().SetJavaContext(context);
    InitGestureThresholds(context);
}

// The values are gathered and traced in a local copy, and the mutex is held just for the
// assignment. No Java call therefore runs under it, and a reader gets either the old set or the
// new one, never a mixture.
void FxView::InitGestureThresholds(const tilano::ContextObject& context) {
    GestureThresholds thresholds;
    if (context.IsSet()) {
        Debug::Trace(TraceLevel::Debug,
                     "[FxView] InitGestureThresholds, get thresholds from java ViewConfiguration.\n");
        thresholds = FxViewConfiguration::GetSystemConfiguration(context)->GetThresholds();
    } else {
        Debug::Trace(TraceLevel::Warning,
                     "[FxView] InitGestureThresholds, failed to get thresholds from java "
                     "ViewConfiguration. Fallback to use default value\n");
    }
    TraceThresholds(thresholds);
    AutoLock lock(m_javaMutex);
    m_thresholds = thresholds;
}

GestureThresholds FxView::GetGestureThresholds() const {
    AutoLock lock(m_javaMutex);
    return m_thresholds;
}

void FxView::PlaySoundEffect(SoundEffectConstants::Enum effect) {
    AutoLock lock(m_javaMutex);
    // The strong reference keeps the Java view alive for the call below. It is empty when none was
    // set or when the view has been collected meanwhile. The mutex is released before Java runs,
    // since Java code may call back into a method that takes it.
    const JavaView javaView = m_javaView.Get();
    lock.Unlock();
    if (!javaView.IsSet()) {
        Debug::Trace(TraceLevel::Error, "javaView has not been set\n");
        return;
    }
    const JavaCallbackScope scope;
    // The enum's number goes to Java as it is, so NavigationUp arrives as 2; reordering the enum
    // would play other sounds.
    javaView.Call("playSoundEffect", int32_t{effect});
}

void FxView::SetSurface(const ViewSurface& surface) {
    // Capturing by reference works because the caller waits until the job is done. The callback
    // comes after the assignment, so a listener that reads the surface finds the new one.
    CallAndWait(Rule::HostLock, [&] {
        Debug::Trace(TraceLevel::Debug, "SetSurface surface = %p format = %d vp_w = %d vp_h = %d v_w = %d v_h = %d\n",
                     surface.window, surface.format, surface.viewportSize.width, surface.viewportSize.height,
                     surface.viewSize.width, surface.viewSize.height);
        m_surface = surface;
        m_onSurfaceChanged(this);
    });
}

ViewSurface FxView::GetSurface() const {
    return CallAndWait(Rule::HostLock, [this] { return m_surface; });
}

// On return the view has dropped its window and the callback has run.
void FxView::ReleaseSurface() {
    CallAndWait(Rule::HostLock, [this] {
        m_surface.window.reset();
        m_onSurfaceChanged(this);
    });
}

bool FxView::HasSurface() const {
    return CallAndWait(Rule::HostLock, [this] { return m_surface.IsUsable(); });
}

void FxView::WaitRendering() const {
    // The job is empty because waiting for its turn is the whole effect.
    CallAndWait(Rule::Timeline, [] {});
}

void FxView::PauseRendering() {
    SetRendering(false);
}

void FxView::ResumeRendering() {
    SetRendering(true);
}

void FxView::SetRendering(bool rendering) {
    // The caller does not wait, so the flag is captured by value, and IsRendering keeps its old
    // answer until the job runs. The old state is not compared: a second pause is reported to the
    // callback and the scenes again.
    PostWhileHeld(Rule::HostLock, this, [this, rendering] {
        m_rendering = rendering;
        m_onRenderStateChanged(this);
        for (const auto& scene : GetScenes_HostLocked()) {
            if (rendering) {
                scene->OnResumeRendering();
            } else {
                scene->OnPauseRendering();
            }
        }
    });
}

void FxView::TrimMemory() {
    PostWhileHeld(Rule::HostLock, this, [this] {
        for (const auto& scene : GetScenes_HostLocked()) {
            scene->OnTrimMemory();
        }
    });
}

void FxView::Update(tilano::GraphicsDevice& device, RealFloat frameTime) {
    for (const auto& scene : GetScenes_HostLocked()) {
        scene->Update(device, frameTime);
    }
    if (m_perfOverlay) {
        m_perfOverlay->UpdatePerfText(device, frameTime);
    }
}

void FxView::Render(tilano::GraphicsDevice& device) {
    const auto scenes = GetScenes_HostLocked();  // their draws are played only at the end
    device.BeginScene();
    for (const auto& scene : scenes) {
        scene->Render(device);
    }
    // Comes after the scenes and before EndScene, so that the text belongs to the same frame and
    // lies over them.
    if (m_perfOverlay) {
        m_perfOverlay->RenderPerfText(device);
    }
    device.EndScene(/*clear=*/true);
}

void FxView::Process(tilano::GraphicsDevice* device) {
    // Without a device no touches are handled, but the base class still gets its turn.
    if (device) {
        ProcessTouch(*device);
    }
    FxObject::Process(device);
}

bool FxView::Shows(const tilano::Node& node) const {
    const auto scenes = GetScenes_HostLocked();
    // Climbs from the node itself to the root. For a node two levels below a scene's own node, the
    // third round matches. A scene without a node cannot match, as the pointer is never null
    // inside the loop.
    for (const tilano::Node* around = &node; around; around = around->GetParent()) {
        if (std::ranges::any_of(scenes, [=](const Ref<FxScene>& scene) { return scene->GetNode() == around; })) {
            return true;
        }
    }
    return false;
}

List<const tilano::Node*> FxView::ListDrawnNodes(tilano::GraphicsDevice& device) const {
    List<const tilano::Node*> nodes;
    // In this mode rendering fills the list instead of drawing. The device must be set back before
    // returning, or the next frame would go on listing into a list that is no longer here.
    device.SetListingMode(nodes);
    for (const auto& scene : GetScenes_HostLocked()) {
        scene->Render(device);
    }
    device.SetRenderMode();
    return nodes;
}

void FxView::SetClearColor(const Color& color) {
    m_clearColor = color;
    tilano::Dirty::SetDirty();
}

void FxView::Accept(tilano::NodeVisitor& visitor) {
    for (const auto& scene : GetScenes_HostLocked()) {
        scene->Accept(visitor);
    }
}

void FxView::Emit(tilano::MemoryTracer* tracer) {
    constexpr int kInstanceTag = 1;

    tracer->EmitTag(GetTypeName());
    tracer->EmitTag(GetName(), kInstanceTag);
    tracer->EmitType(tilano::MemoryType::Node);
    tracer->EmitAllocation(m_deviceCachePath, tilano::MemoryType::Control);
    tracer->EmitAllocation(m_touches.GetMemorySize_HostLocked(), tilano::MemoryType::Control);
    for (const auto& scene : GetScenes_HostLocked()) {
        // A scene without a node is left out altogether, its control included.
        if (scene->GetNode()) {
            tracer->EmitObject(scene->GetNode().get());
            tracer->EmitObject(scene.get());
        }
    }
}

void FxView::InitializePerfText() {
    // Tested before the job is made, so a disabled overlay costs no wait for the render thread.
    if (!PerfOverlay::IsPerfTextEnabled()) {
        return;
    }
    CallAndWait(Rule::HostLock, [this] {
        if (!m_perfOverlay) {
            m_perfOverlay = PerfOverlay::Load();
        }
    });
}

void FxView::RefreshPerfText() {
    if (m_perfOverlay) {
        m_perfOverlay->RefreshPerfText();
    }
}

// Takes direct children only: a scene nested deeper belongs to the one around it and would
// otherwise be handled twice. The returned list holds its own references, so callers can loop over
// it even if a scene leaves the view meanwhile.
List<Ref<FxScene>> FxView::GetScenes_HostLocked() const {
    return GetChildrenByType_HostLocked<FxScene>(kChildrenOnly);
}

}
