/*
 * Brings the scene layer up for the process, takes it down again, and guards the services that
 * other threads ask for meanwhile. GetHost leads to Initialize, which enables the queues, starts
 * the engine and the graphics and only then creates the render thread. ShutdownUnused goes the
 * other way: the views are disposed of, the thread is joined, and the engine is shut down last.
 * Both take the instance lock before the host lock. The host lock must be free whenever a thread
 * is awaited that may need it.
 */
#include "host/FxHost.h"

#include "content/LibraryManager.h"
#include "core/callables/ScopeExit.h"
#include "core/diagnostics/Assert.h"
#include "core/diagnostics/Trace.h"
#include "core/registry/ClassFactory.h"
#include "graphics/GraphicsDevice.h"
#include "host/FxPaceMaker.h"
#include "host/HostCalls.h"
#include "host/HostUse.h"
#include "image/FxImageManager.h"
#include "jni/JObject.h"
#include "jni/JvmDeath.h"
#include "material/MaterialLibrary.h"
#include "scene/Dirty.h"
#include "scene/TransformNode.h"
#include "settings/FileObserver.h"
#include "settings/PropertyManager.h"
#include "settings/StyleSelector.h"
#include "text/fonts/FontLibrary.h"
#include "tilano/Engine.h"
#include "view/ControlInformation.h"
#include "view/FxResourceManager.h"
#include "view/FxView.h"

namespace morvik::fx {

using namespace tilano;

namespace {

bool AskJavaForDebugFlag() {
    jni::FlagExceptionHandler missingMeansFalse;
    return FxHost::JavaFxHost.CallStatic<bool>("getDebugFlag");
}

}

// Each position here is a bit of Wake: m_tickEvent is the seventh, so it has to match kTick, 1 <<
// 6. An event that is added or moved needs the same change there.
FxHost::FxHost()
    : m_targetFps(GetMaxFps()),
      m_eventGroup{
          &m_viewsChangedEvent, &m_hostDispatcher.GetNotEmptyEvent(),
          &m_quitEvent,         &m_surfaceChangedEvent,
          &m_pauseResumeEvent,  &m_viewRenderStateEvent,
          &m_tickEvent,         &m_dirtyEvent,
          &m_stepEvent,         &m_renderOnlyEvent,
      } {}

FxHost::~FxHost() = default;

FxHost& FxHost::Instance() {
    // Left on the heap, so that no destructor runs at the end of the process while other threads
    // may still use the host.
    static FxHost& host = *new FxHost;
    return host;
}

Mutex* FxHost::GetInstanceLock() {
    static Mutex* const lock = new Mutex;
    return lock;
}

Mutex* FxHost::GetHostLock() {
    static Mutex* const lock = new Mutex;
    return lock;
}

// Shutdown joins threads while it holds the instance lock, so those must get by without it.
FxHost* FxHost::GetHost(bool noInit) {
    FxHost& host = Instance();
    // Initialize is reached only when all the tests before it fail. A holder of the host lock must
    // not get there, for it would then take the two locks in the opposite order, which can
    // deadlock.
    if (noInit || host.m_initialized || host.m_shuttingDown || HoldingHostLock() || host.Initialize()) {
        return &host;
    }
    Debug::Trace(TraceLevel::Error, "FxHost::GetHost(): host initialization failure\n");
    return nullptr;
}

FxHost* FxHost::GetHostForApplication() {
    // Held until the function returns. The flag is thus set after a shutdown that was under way,
    // which would have cleared it.
    const HostUse host;
    Instance().m_servesApplication = true;
    return host ? &Instance() : nullptr;
}

bool FxHost::Initialize() {
    MORVIK_ASSERT(!HoldingHostLock());
    const bool debugFlag = AskJavaForDebugFlag();  // before the locks: it may have to wait for a class to load
    CallAtJvmDeath([] { Instance().ParkRenderThread(); });
    AutoLock instanceLock(GetInstanceLock());
    AutoHostLock hostLock;
    Debug::SetDebugFlag(debugFlag);
    // Two threads may both have found the host stopped. The second waits for the instance lock and
    // finds the work done.
    if (m_initialized) {
        return true;
    }

    // DestroyRenderThread has shut both queues down if the host ran before.
    m_hostDispatcher.EnableDispatcher();
    m_renderDispatcher.EnableDispatcher();
    m_hostModes = 0;
    ClassFactory::Instance().AddType<ControlInformation>(u"ControlInformation");
    if (!tilano::Initialize(this)) {
        return false;
    }
    Dirty::ClearDirty();  // only from now on does the host hear when it is set again
    // The flag outlasts a start that fails at the render thread, so the next try does not
    // initialise the graphics twice. ShutdownUnused clears it.
    if (!m_graphicsInitialized) {
        m_graphicsInitialized = Graphics::Initialize(s_nullGraphics);
    }

    m_renderPhase = RenderPhase::Idle;
    m_paused = false;
    if (!CreateRenderThread()) {
        return false;
    }
    m_onJavaContextChanged.connect(this, &FxHost::ResetResourcesWithContext);
    InitializePropertySettings();
    // Set last, because GetHost reads it without a lock and must not hand out a half-started host
    // as a running one.
    m_initialized = true;
    return true;
}

void FxHost::Shutdown() {
    const auto noUsers = HostUse::Exclude();
    ShutdownUnused();
}

// A callback may come to use the host too. So the render thread quits at the moment when no use is found.
bool FxHost::ShutdownUnlessUsed() {
    FxHost& host = Instance();
    if (host.m_servesApplication) {
        return false;  // without a wait for those who are using it
    }
    const auto noUsers = HostUse::Exclude();
    {
        const AutoHostLock noCallback;
        // Asked again, since the application may have come while Exclude waited.
        if (host.m_servesApplication) {
            return false;
        }
        host.m_quitEvent.Signal();
    }
    ShutdownUnused();
    return true;
}

void FxHost::ShutdownUnused() {
    MORVIK_ASSERT(!HoldingHostLock());
    AutoLock instanceLock(GetInstanceLock());
    FxHost& host = Instance();
    if (!host.m_initialized) {
        return;
    }
    host.m_servesApplication = false;
    // From here on GetHost does not start the host again and GetFileObserver makes no new
    // observer. The flag falls before the instance lock is released, as locals are destroyed in
    // reverse order.
    host.m_shuttingDown = true;
    const ScopeExit done([&] { host.m_shuttingDown = false; });

    PropertyManager::GetPropertyManager()->GetOnChange().disconnect(&host, &FxHost::PropertySettingsCallback);
    host.ReleaseFxImageManager();
    host.ReleaseFileObserver();
    // The list holds references of its own, so the loop stays valid whatever Dispose changes in
    // m_views.
    for (const auto& view : host.GetViews()) {
        view->Dispose();
    }
    host.m_initialized = false;
    host.DestroyRenderThread();

    AutoHostLock hostLock;
    host.FreeDebugHost();
    tilano::Shutdown();
    host.m_graphicsInitialized = false;
}

bool FxHost::CreateRenderThread() {
    constexpr int kPaceUntilConfigured = 60;

    const Ref<Thread> thread = new Thread(this, &FxHost::RenderThread, u"RenderThread");
    // Nothing has been stored yet, so a failure leaves the members as they were.
    if (!thread->GetId().IsValid()) {
        Debug::Trace(TraceLevel::Error, "FxHost::CreateRenderThread(): Failed creating render worker thread.\n");
        return false;
    }
    // These stay set until they are reset. After a restart, the old quit signal would end the new
    // thread at once.
    m_quitEvent.Reset();
    m_renderThreadParked.Reset();
    m_renderThread = thread;
    // Known before the thread starts, so that IsRunningOnRenderThread is right from its first
    // step.
    m_renderThreadId = thread->GetId();
    m_paceMaker = MakeRef<FxPaceMaker>(/*notifyOnDemand=*/true, /*unlockFramerate=*/false, kPaceUntilConfigured);
    m_paceMaker->SetNotifyEvents({&m_tickEvent});
    LoadDebugHost();
    m_renderThread->Start();
    SetRenderRelatedThreadPriorities(m_renderThreadPriority);
    return true;
}

// Without the host lock, which the render thread needs to finish.
void FxHost::DestroyRenderThread() {
    m_quitEvent.Signal();
    m_paceMaker->WaitForFinish();
    m_renderThread->WaitForFinish();
    // Nobody drains the queues any more: release whoever waits there, before any of them is joined. Not
    // under the host lock, for that calls listeners.
    m_hostDispatcher.ShutdownDispatcher();
    m_renderDispatcher.ShutdownDispatcher();
    m_additions.CancelAllOperations();
    {
        AutoHostLock lock;
        m_paceMaker.reset();
        m_renderThread.reset();
    }
    ShutdownDebugHost();
    ShutdownThreads();
}

// An ending process tears the GL driver down, which would crash a frame that is being drawn. So that frame is the last.
void FxHost::ParkRenderThread() {
    constexpr uint32_t kLongestFrameMs = 1000;

    // The render thread cannot wait for itself to park, so it saves the shaders right here.
    if (IsRunningOnRenderThread()) {  // a callback ends the process
        RenderThread_SaveShaders();
    } else if (GetRenderThread().IsValid()) {
        // Set before the signal, so that the thread finds it when it wakes to quit. The wait is
        // limited to a second, and a frame that hangs cannot keep the process from ending.
        m_processEnds = true;
        m_quitEvent.Signal();
        m_renderThreadParked.Wait(kLongestFrameMs);
    }
}

void FxHost::CancelOperations(const void* key) {
    AutoHostLock lock;
    m_renderDispatcher.CancelOperationsByKey(key);
    m_hostDispatcher.CancelOperationsByKey(key);
}

void FxHost::CancelAllOperations() {
    AutoHostLock lock;
    m_renderDispatcher.CancelAllOperations();
    m_hostDispatcher.CancelAllOperations();
}

bool FxHost::AddHostMode(HOST_MODE mode) {
    return SetHostModes(m_hostModes | mode);
}

bool FxHost::RemoveHostMode(HOST_MODE mode) {
    return SetHostModes(m_hostModes & ~mode);
}

bool FxHost::SetHostModes(uint32_t modes) {
    if (!ValidatHostMode(static_cast<HOST_MODE>(modes))) {
        return false;
    }
    m_hostModes = modes;
    return true;
}

bool FxHost::ValidatHostMode(HOST_MODE modes) {
    // Unresolved links need the preview mode. Adding them to no modes fails, and so does removing
    // the preview while they are set; the preview has to be added first and removed last.
    return !(modes & HOST_MODE_UNRESOLVED_LINKS) || (modes & HOST_MODE_PREVIEW);
}

Ref<FileObserver> FxHost::GetFileObserver() {
    AutoLock lock(m_servicesMutex);
    if (!m_fileObserver && !m_shuttingDown) {
        m_fileObserver = MakeRef<FileObserver>();
    }
    return m_fileObserver;
}

// Joins the observer's thread, so no lock may be held that its subscribers want.
void FxHost::ReleaseFileObserver() {
    AutoLock lock(m_servicesMutex);
    // Taken out under the mutex and stopped without it: nobody can fetch an observer that is
    // already being stopped, and its subscribers can still ask for services.
    const Ref<FileObserver> observer = std::move(m_fileObserver);
    lock.Unlock();
    if (observer) {
        observer->Stop();
        observer->Close();
    }
}

void FxHost::SetJavaContext(const JavaContext& context) {
    {
        AutoLock lock(m_servicesMutex);
        m_javaContext = context;
    }
    // The mutex has been released by now, since a listener may call GetJavaContext, which takes
    // it.
    CallAndWait(Rule::HostLock, [&] { m_onJavaContextChanged(context); });
}

FxHost::JavaContext FxHost::GetJavaContext() const {
    AutoLock lock(m_servicesMutex);
    return m_javaContext.Get();
}

void FxHost::ResetResourcesWithContext(const JavaContext& context) {
    StyleSelector::Instance().SetJavaContext(context);
    PropertyManager::GetPropertyManager()->SetJavaContext(context);
    SetupPropertySettings();
    FxResourceManager::GetResourceManager()->CreateResourceAccessWrapper(context);
}

void FxHost::Emit(MemoryTracer* tracer) {
    constexpr int kClassTag = 1;

    AutoHostLock lock;
    tracer->EmitTag(u"FxHost");
    tracer->EmitTag(u"FxHost", kClassTag);
    tracer->EmitType(MemoryType::Node);
    // The host itself and one map entry for each view. sizeof does not evaluate its operand, so
    // begin() is never dereferenced, even when there are no views.
    tracer->EmitAllocation(sizeof(*this) + m_views.size() * sizeof(*m_views.begin()), MemoryType::Control);
    tracer->EmitObject(m_device.get());
    for (const auto& view : GetViews()) {
        tracer->EmitObject(view.get());
    }
    tracer->EmitObject(&LibraryManager::Instance().GetCurrentMaterialLibrary());
    tracer->EmitObject(&*LibraryManager::Instance().GetCurrentFontLibrary());
}

}
