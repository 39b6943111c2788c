#pragma once

#include "content/AssetFile.h"
#include "content/DynamicLibrary.h"
#include "content/IHostInterface.h"
#include "core/callables/MulticastEvent.h"
#include "core/containers/Map.h"
#include "core/diagnostics/MemoryTracer.h"
#include "core/math/Matrix4.h"
#include "core/math/Vector2.h"
#include "core/threads/EventGroup.h"
#include "core/threads/Future.h"
#include "core/threads/Platform.h"
#include "core/threads/Thread.h"
#include "core/threads/dispatch/QueueDispatcher.h"
#include "graphics/DeviceModes.h"
#include "graphics/WindowHandle.h"
#include "host/FrameRateWatch.h"
#include "host/HostLock.h"
#include "host/IDebugHost.h"
#include "jni/Boxed.h"
#include "jni/WeakRef.h"
#include "scene/FrameCounter.h"
#include "view/ViewSurface.h"

#include <functional>
#include <memory>
#include <optional>

namespace morvik::tilano {
class Camera;
class Media;
class NodeVisitor;
}

namespace morvik::fx {

class FxImageManager;
class FxPaceMaker;
class FxView;

// Where the render thread is in its pass. It stays at EndOfFrame between passes.
enum class RenderPhase { Idle, Update, Render, AfterRender, Dispatch, EndOfFrame, Quit };

// The one host of the process. It owns the render thread with its pace maker, the graphics device that all views
// share, and the queues through which other threads reach the scene (HostCalls.h).
//
// Any thread may call it, except where a comment or a name asks for the host lock (HostLock.h).
class FxHost final : public tilano::IHostInterface, public tilano::ITraceable {
public:
    using JavaContext = jni::Object<jni::android::content::Context>;
    using JavaBitmap = jni::Object<jni::android::graphics::Bitmap>;
    using BackBufferCallbackHolder = function<void(jni::Boxed<JavaBitmap>)>;

    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxHost"> JavaFxHost{};

    // ---- Start and stop (FxHost.cpp)

    // Starts the host unless it runs; null when that fails. It is not started with `noInit`, for a holder of the host
    // lock, or while it shuts down.
    [[gnu::visibility("default")]] static FxHost* GetHost(bool noInit = false);
    // The same for a call of the application's that needs the scene layer: it waits out a shutdown, and from then on
    // the host runs until Shutdown. The library's own calls must not count as the application's.
    static FxHost* GetHostForApplication();
    // The host, whether it runs or not. It is never destroyed.
    static FxHost& Instance();

    // Neither may be called under the host lock. After Shutdown the host can be started again.
    bool Initialize();
    static void Shutdown();
    // The same, unless the application uses the scene layer; false then.
    static bool ShutdownUnlessUsed();
    bool IsInitialized() const { return m_initialized; }

    // Serialises Initialize and Shutdown.
    static Mutex* GetInstanceLock();
    static Mutex* GetHostLock();

    // From the next start on, scenes run without GL.
    static void SetNullGraphicsDevice(bool nullGraphics) { s_nullGraphics = nullGraphics; }
    // Gives the milliseconds by which the scenes move. By default it is the machine's.
    using Clock = int64_t (*)();
    static void SetClock(Clock clock) { s_clock = clock; }

    // ---- What the engine asks

    // Under the host lock. Null until a view with a surface has been set up.
    tilano::GraphicsDevice* GetGraphicsDevice() const override { return m_device.get(); }
    ThreadId GetRenderThread() const override { return m_renderThreadId; }
    Dispatcher* GetRenderDispatcher() const override { return &m_renderDispatcher; }
    bool InHostMode(tilano::HOST_MODE mode) override { return (m_hostModes & mode) == mode; }
    void OnDirty() override { m_dirtyEvent.Signal(); }
    void HoldTime() override;
    bool IsFrameExact() const override { return m_passIsStep || m_passIsPictured; }
    // Null while the host shuts down.
    Ref<tilano::FileObserver> GetFileObserver() override;
    bool IsDisabled(const Ref<tilano::TransformNode>& node, bool visible) override;
    bool IsDisabled(tilano::MaterialProperty& property, uint32_t blockId, const Ref<tilano::Texture>& texture) override;
    bool IsOverridden(tilano::MaterialProperty& property, tilano::BlendMode::Enum mode) override;
    bool IsOverridden(const String& name, void* value) override;
    void Emit(tilano::MemoryTracer* tracer) override;

    // False, and nothing changes, when the modes would not be valid together.
    bool AddHostMode(tilano::HOST_MODE mode);
    bool RemoveHostMode(tilano::HOST_MODE mode);
    static bool ValidatHostMode(tilano::HOST_MODE modes);

    // ---- Threads and queues

    bool IsRunningOnRenderThread() const { return GetRenderThread().IsCurrent(); }
    RenderPhase GetRenderPhase() const { return m_renderPhase; }
    // Whether the present pass has drawn the views.
    bool GetRenderLoopHasRendered() const { return m_rendered; }

    Dispatcher& GetHostDispatcher() { return m_hostDispatcher; }
    // Both take the host lock, so none of the operations is running when they return.
    void CancelOperations(const void* key);
    void CancelAllOperations();

    // The thread whose waits for the render thread are measured, and warned of.
    void SetJavaUiThread(ThreadId thread) { m_javaUiThread = thread; }
    bool IsRunningOnJavaUiThread() const { return m_javaUiThread.load().IsCurrent(); }

    // ---- What the views share

    // Remembers the context weakly and raises m_onJavaContextChanged.
    void SetJavaContext(const JavaContext& context);
    JavaContext GetJavaContext() const;
    // Whether frames have lately been taking too long for fine animations.
    bool IsLowFps() const { return m_frameRateWatch.IsLow(); }

    // ---- Resources for all scenes (FxHostResources.cpp)

    Ref<FxImageManager> GetFxImageManager();

    // These make a content file a source of textures and nine-patch infos, each read when its id is first asked for.
    // The source at index 0 is asked first; a negative index, or one past the end, means last. A file that is a source
    // already is only moved. Sprites on show that lack their texture then look for it again. They do not wait, and only
    // trace a failure.
    void AddLibraryFromFile(const String& path, int addToIndex);
    void AddLibraryFromAPK(const String& apkName, const String& assetName, int addToIndex);
    void AddLibraryFromAssetManager(const tilano::AssetManagerObject& assetManager, const String& apkName,
                                    const String& assetName, int addToIndex);
    // The same for lists of one length. These prefer a file in the designer folder, and end with RelinkTexture for all.
    void AddLibrariesFromAPK(const List<String>& apkNames, const List<String>& assetNames, const List<int>& addToIndex);
    void AddLibrariesFromAssetManager(const List<tilano::AssetManagerObject>& assetManagers,
                                      const List<String>& apkNames, const List<String>& assetNames,
                                      const List<int>& addToIndex);

    // A sheet's styles replace those of the same names. These do not wait either.
    void PushStyleSheetFromFile(const String& path);
    void PushStyleSheetFromApk(const String& apkPath, const String& assetPath);
    void PushStyleSheetFromAssetManager(const tilano::AssetManagerObject& assetManager, const String& assetPath);

    // Adds now what the calls above have left to the render thread. For a thread that is about to read a scene.
    void FinishAddingResources();

    // ---- Views (FxHostViews.cpp)

    // The host does not keep the view alive: it is removed before it is destroyed. False for null and a hosted view.
    bool AddView(const Ref<FxView>& view);
    // Waits until the render thread has noticed, and for that gives up the host lock if the caller holds it just
    // once. One who holds it more often, or is the render thread, does not wait. Always true.
    bool RemoveView(FxView* view, uint32_t timeoutMs = kWaitForever);
    bool IsHosted(const FxView* view) const;
    // Counts the frames of that view alone. Null unless it is hosted.
    Ref<tilano::FrameCounter> GetFrameCounter(const FxView* view) const;
    List<Ref<FxView>> GetViews() const;
    // Visits every node of every view. Under the host lock.
    void Accept(tilano::NodeVisitor& visitor);
    // Has every sprite look its texture up again, or those that lack it, after the libraries changed. Waits.
    void RelinkTexture(bool onlyMissing = false);

    void OnViewSurfaceChanged(FxView* view);
    void OnViewRenderStateChanged(FxView* view);
    // False at once when no view is hosted.
    bool WaitForGraphicsReady(uint32_t timeoutMs);

    // ---- Frames on request (FxHostFrames.cpp)

    // Has one frame updated by exactly `delta` seconds, drawn and processed, as soon as a view is hosted. False when
    // the time ran out, which withdraws the request, or the host stopped. Not under the host lock.
    bool StepRendering(RealFloat delta, uint32_t timeoutMs = kWaitForever);
    // Moves one timeline on, playing or not, and then steps as the last StepRendering did. False without a device.
    bool StepTimeline(const Ref<tilano::Timeline>& timeline, int frames, uint32_t timeoutMs = kWaitForever);
    // Has the views drawn again as they are.
    void RenderFrameOnly() { m_renderOnlyEvent.Signal(); }
    // For whoever takes a picture of the next frame that is drawn, whatever brings that: it shows all that has been
    // changed until then, the newest texts included. It also comes while no view is shown. Under the host lock.
    void ExpectPicture();

    // What was drawn last, the top row first; null without a device, or when its window has gone.
    Ref<tilano::Texture> CaptureBackBuffer();
    // The callback gets the next frame, on the render thread; an empty bitmap when there is no device.
    void CaptureBackBuffer(const BackBufferCallbackHolder& callback);

    // ---- The device (FxHostDevice.cpp). Without one these do nothing, or answer zeros.

    // Where a point of a node lies in the window.
    Vector2 ProjectCoordinate(const Matrix4& world, const Vector4& point) const;
    // The point at that depth which the camera shows at a point of the window.
    Vector3 ProjectToZDepth(const Vector2& point, const tilano::Camera* camera, RealFloat depth,
                            const Vector3& scale) const;
    // Gives the device the view's sizes, by which its scenes are updated and touched. Creates it for the first view
    // that has a surface. On the render thread.
    void SetupView(FxView& view);
    // Lets the device answer with the sizes of that view, once both have some. Under the host lock.
    void AskDeviceAs(const FxView& view, const std::function<void(tilano::GraphicsDevice&)>& ask);
    void EnableViewportCulling(bool enable);
    static bool IsEqual(const tilano::WindowHandle* a, const tilano::WindowHandle* b);

    // ---- Settings and the course of rendering (FxHostSettings.cpp)

    struct RenderOnDemandState {
        enum Enum : int { On, Off, AsConfigured };
    };

    // The frame rate without a setting.
    static int GetMaxFps();
    int GetTargetFPS() const { return m_targetFps; }
    void SetTargetFPS(int framesPerSecond);
    void SetUnlockFramerate(bool unlock);
    // Off, frames are drawn even while nothing changes.
    void SetRenderOnDemand(RenderOnDemandState::Enum state);
    void SetRenderRelatedThreadPriorities(int priority);

    // While paused, time stands still and only the frames that are asked for are drawn.
    void PauseRendering();
    void ResumeRendering();
    bool IsRenderingPaused() const;

    // Has the GPU memory released that can be filled again. Does not wait.
    void TrimMemory();

    // ---- The live-preview plug-in (FxHostDebug.cpp)

    // Null without the plug-in. Its library stays open for as long as the answer is held, even past a shutdown.
    std::shared_ptr<debug::IDebugHost> GetDebugHost() const;
    // Tints the node, or none, and draws a frame. Not under the host lock. Exported, with GetHost, for the plug-in.
    [[gnu::visibility("default")]] void SetHighlightedNode(const tilano::Node* node);

    // ---- Events, raised under the host lock

    event<void(const Ref<FxView>&)> m_onViewAdded;
    event<void(const Ref<FxView>&)> m_onViewRemoved;
    event<void(const JavaContext&)> m_onJavaContextChanged;
    // Whoever spreads requests over frames to come now makes them all.
    event<void()> m_onPictureExpected;

private:
    // The bits of the mask with which the render thread wakes, in the order of m_eventGroup.
    enum Wake : uint32_t {
        kViewsChanged = 1 << 0,
        kHostWork = 1 << 1,
        kQuit = 1 << 2,
        kSurfaceChanged = 1 << 3,
        kPauseOrResume = 1 << 4,
        kViewRenderState = 1 << 5,
        kTick = 1 << 6,
        kDirty = 1 << 7,
        kStep = 1 << 8,
        kRenderOnly = 1 << 9,

        kAsksForUpdate = kViewsChanged | kHostWork | kSurfaceChanged | kTick | kStep,
        kAsksForDrawing = kTick | kStep | kRenderOnly,
        kMayHideLastView = kViewsChanged | kSurfaceChanged | kViewRenderState,
        kConcernsPaceMaker = kMayHideLastView | kPauseOrResume | kDirty,
    };

    static constexpr int kRenderPriority = -5;

    struct HostedView {
        ViewSurface surface;  // the present one; failing that, the sizes of the last one without a window
        Ref<tilano::FrameCounter> frameCounter;
    };

    FxHost();
    ~FxHost() override;

    bool CreateRenderThread();
    void DestroyRenderThread();
    void ParkRenderThread();
    bool SetHostModes(uint32_t modes);
    void ReleaseFileObserver();
    void ReleaseFxImageManager();
    void AddResources(function<void()> add);
    tilano::AssetManagerObject OpenPackage(const String& apkPath) const;
    void ResetResourcesWithContext(const JavaContext& context);

    // The frame loop (FxHostFrameLoop.cpp); all on the render thread.
    int RenderThread();
    uint32_t RenderThread_AwaitWake();
    void RenderThread_SaveShaders();
    void RenderThread_RunPass(uint32_t wake);
    void RenderThread_Quit();
    void RenderThread_BeginFrame(uint32_t wake);
    void RenderThread_ResetOneShotEvents(uint32_t wake);
    RealFloat RenderThread_TakeFrameDelta(uint32_t wake);
    void RenderThread_UpdateViews(uint32_t wake, RealFloat delta);
    void RenderThread_RenderViews(RealFloat delta);
    void RenderThread_CueClips();
    void RenderThread_SetUnpausedAndHasValidSurface(uint32_t wake);
    void RenderThread_OpportunisticProcessing();
    void RenderThread_EndFrame();
    void RenderThread_RefreshPerfText();
    // Stands still while time is held.
    int64_t GetTimeMs() const { return m_heldSinceMs.value_or(s_clock.load()()); }
    bool IsMoving(const tilano::Media& clip) const;
    void ForEachPassView(const std::function<void(FxView&)>& visit);
    // Whether the view renders, and into something.
    bool IsShown(const FxView& view) const;
    bool IsAnyViewShown() const;
    bool IsDrawnInPass(const FxView& view) const;
    void UpdateView(FxView& view, RealFloat delta);
    void RenderView(FxView& view, RealFloat delta);
    void ProcessView(FxView& view);

    // The device and its window (FxHostDevice.cpp); on the render thread.
    void CreateDeviceFor(FxView& view);
    void ResizeTo(const ViewSurface& surface);
    void SwitchWindowTo(const ViewSurface& surface);
    bool IsSetUpFor(const ViewSurface& surface) const;
    bool SetUpPicture(const tilano::Timeline& timeline);
    void UpdateUnshownSnapshotScenes();
    void CreateDevice();
    void CleanUpDevice();

    void CollectViews_HostLocked(List<Ref<FxView>>& views) const;
    void WaitForViewsProcessed(uint32_t timeoutMs);
    void ClearViewSurface(HostedView& view);

    bool RequestStepAndWait(AutoHostLock& lock, uint32_t timeoutMs);
    void WithdrawStep_HostLocked();
    Ref<tilano::Texture> ReadBackBuffer_HostLocked();

    static void ShutdownUnused();
    void InitializePropertySettings();
    void SetupPropertySettings();
    void PropertySettingsCallback();

    void LoadDebugHost();
    void ShutdownDebugHost();
    void FreeDebugHost();

    static inline std::atomic<bool> s_nullGraphics = false;
    static inline std::atomic<Clock> s_clock = &Platform::GetMonotonicMilliseconds;

    // Read by any thread.
    std::atomic<bool> m_initialized = false;
    std::atomic<bool> m_shuttingDown = false;
    std::atomic<bool> m_processEnds = false;
    std::atomic<bool> m_servesApplication = false;
    std::atomic<ThreadId> m_renderThreadId;
    std::atomic<ThreadId> m_javaUiThread;
    std::atomic<RenderPhase> m_renderPhase = RenderPhase::Idle;
    std::atomic<bool> m_rendered = false;
    std::atomic<uint32_t> m_hostModes = 0;
    std::atomic<int> m_targetFps;

    QueueDispatcher m_hostDispatcher;
    mutable QueueDispatcher m_renderDispatcher;

    ManualResetEvent m_viewsChangedEvent;
    ManualResetEvent m_quitEvent;
    ManualResetEvent m_surfaceChangedEvent;
    ManualResetEvent m_pauseResumeEvent;
    ManualResetEvent m_viewRenderStateEvent;
    ManualResetEvent m_tickEvent;
    ManualResetEvent m_dirtyEvent;
    ManualResetEvent m_stepEvent;
    ManualResetEvent m_renderOnlyEvent;
    EventGroup m_eventGroup;
    ManualResetEvent m_viewsProcessedEvent;
    ManualResetEvent m_graphicsReady;
    ManualResetEvent m_renderThreadParked;

    // These are asked for under all kinds of locks, so they have a mutex under which nothing else is taken.
    mutable Mutex m_servicesMutex;
    Ref<tilano::FileObserver> m_fileObserver;
    Ref<FxImageManager> m_imageManager;
    std::shared_ptr<debug::IDebugHost> m_debugHost;
    jni::WeakRef<JavaContext> m_javaContext;

    QueueDispatcher m_additions;  // of libraries and style sheets
    // Held while they are added. The render thread may wait for it, so its holder must not wait for the host lock.
    Mutex m_addingMutex;

    // All below is guarded by the host lock.
    Ref<Thread> m_renderThread;
    Ref<FxPaceMaker> m_paceMaker;
    int m_renderThreadPriority = kRenderPriority;
    std::shared_ptr<tilano::DynamicLibrary> m_debugLibrary;
    Ref<tilano::TransformNode> m_highlightedNode;  // the one that the plug-in chose

    bool m_graphicsInitialized = false;
    std::unique_ptr<tilano::GraphicsDevice> m_device;
    ViewSurface m_surface;  // the one that the device draws into; between two passes the device has its sizes
    tilano::DeviceDrawMode m_drawMode = tilano::DeviceDrawMode::BackToFront;
    uint32_t m_warmUpFrames = 0;  // drawn since the surface changed

    Map<FxView*, HostedView> m_views;
    List<Ref<FxView>> m_passViews;  // keeps them alive for the length of a pass
    bool m_passIsStep = false;      // somebody waits for this pass
    bool m_passIsPictured = false;  // or for a picture that is taken in it

    bool m_renderOnDemand = true;
    bool m_paused = false;
    bool m_dirtyPending = false;      // a frame is wanted, and no tick has come for it yet
    Ref<Future<bool>> m_pendingStep;  // null unless somebody waits for a step
    RealFloat m_stepDelta = 0;
    bool m_pictureExpected = false;

    bool m_hadViews = false;
    bool m_rested = false;  // since the last update there was a time when no frame was wanted
    int64_t m_lastUpdateMs = 0;
    std::optional<int64_t> m_heldSinceMs;
    bool m_heldFrameIsDrawn = false;  // the one for which time is held
    int64_t m_lastCollectionMs = 0;
    int64_t m_frameStartTime = 0;    // in nanoseconds
    int64_t m_lastRenderedTime = 0;  // likewise; 0 before the first frame
    FrameRateWatch m_frameRateWatch;
};

}
