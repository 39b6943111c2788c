// The render settings, and the switches that steer rendering as a whole.

#include "content/LibraryManager.h"
#include "core/diagnostics/Trace.h"
#include "core/threads/Platform.h"
#include "graphics/FramebufferManager.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/TextureLibrary.h"
#include "host/FxHost.h"
#include "host/FxPaceMaker.h"
#include "host/HostCalls.h"
#include "settings/PropertyManager.h"
#include "text/Text.h"
#include "text/glyphs/GlyphCache.h"
#include "view/FxView.h"

#include <algorithm>

namespace morvik::fx {

using namespace tilano;

namespace {

const char* EnabledOrDisabled(bool enabled) {
    return enabled ? "Enabled" : "Disabled";
}

}

void FxHost::InitializePropertySettings() {
    // The present values are applied directly, before the handler is connected; later changes
    // arrive through PropertySettingsCallback(), which posts the same setup.
    SetupPropertySettings();
    PropertyManager::GetPropertyManager()->GetOnChange().connect(this, &FxHost::PropertySettingsCallback);
}

void FxHost::PropertySettingsCallback() {
    Post(Rule::Timeline, [this] { SetupPropertySettings(); });
}

void FxHost::SetupPropertySettings() {
    const Ref<PropertyManager> settings = PropertyManager::GetPropertyManager();
    // The current target serves as the default, so a missing property leaves the rate alone. A
    // value below 1 is replaced in SetTargetFPS().
    SetTargetFPS(settings->GetProperty(PropertyKeys::MAX_FPS, GetTargetFPS()));
    SetUnlockFramerate(settings->GetProperty(PropertyKeys::ENABLE_UNLOCK_FRAMERATE, false));
    // Has to be stored before the next call, because AsConfigured is resolved by reading this
    // field.
    m_renderOnDemand = settings->GetProperty(PropertyKeys::ENABLE_RENDER_ON_DEMAND, true);
    SetRenderOnDemand(RenderOnDemandState::AsConfigured);

    constexpr int kGlyphsPerTextureSide = 5;
    Text::SetVBufferThreshold(settings->GetProperty(PropertyKeys::TEXT_VBO_THRESHOLD, Text::kNeverUseVBuffers));
    GlyphCache::SetGlyphsPerTextureSide(
        settings->GetProperty(PropertyKeys::GLYPH_PER_TEXTURE_SIDE, kGlyphsPerTextureSide));

    const bool frontToBack = settings->GetProperty(PropertyKeys::ENABLE_FRONT_TO_BACK, false);
    // Drawing front to back needs the depth buffer, so it turns that on even when
    // ENABLE_DEPTH_BUFFER is false. Clearing follows use for depth and stencil alike: a buffer in
    // use is also cleared.
    const bool depth = frontToBack || settings->GetProperty(PropertyKeys::ENABLE_DEPTH_BUFFER, false);
    const bool stencil = settings->GetProperty(PropertyKeys::ENABLE_STENCIL_BUFFER, true);
    GraphicsDevice::SetUseDepthBuffer(depth);
    GraphicsDevice::SetClearDepthBuffer(depth);
    GraphicsDevice::SetUseStencilBuffer(stencil);
    GraphicsDevice::SetClearStencilBuffer(stencil);
    GraphicsDevice::SetClearColorBufferRGBA(settings->GetProperty(PropertyKeys::CLEAR_COLOR_BUFFER_RGBA, true));
    GraphicsDevice::SetClearColorBufferRGB(settings->GetProperty(PropertyKeys::CLEAR_COLOR_BUFFER_RGB, true));
    // Negative values count as 0, so -4 switches multisampling off just as 0 does.
    GraphicsDevice::SetUseMSAA(std::max(settings->GetProperty(PropertyKeys::ENABLE_MSAA, 0), 0));
    // Kept in the field as well, so the choice is not lost when there is no device yet to take it.
    m_drawMode = frontToBack ? DeviceDrawMode::FrontToBack : DeviceDrawMode::BackToFront;
    if (m_device) {
        m_device->SetDrawMode(m_drawMode);
    }
}

int FxHost::GetMaxFps() {
    Debug::Trace(TraceLevel::Info, "%s", "FxHost::GetMaxFps(): set %s to default fps 60!\n");
    return PropertyKeys::DefaultMaxFPS;
}

void FxHost::SetTargetFPS(int framesPerSecond) {
    // Zero and negative rates are replaced before anything is stored, so m_targetFps and the pace
    // maker get the same value of at least 1 or the default.
    if (framesPerSecond < 1) {
        Debug::Trace(TraceLevel::Debug, "Cannot set MaxFPS to %d, setting value to default!\n", framesPerSecond);
        framesPerSecond = GetMaxFps();
    }
    AutoHostLock lock;
    m_targetFps = framesPerSecond;
    if (m_paceMaker) {
        m_paceMaker->SetTargetFramerate(framesPerSecond);
    }
}

void FxHost::SetUnlockFramerate(bool unlock) {
    AutoHostLock lock;
    if (m_paceMaker) {
        m_paceMaker->SetUnlockFramerate(unlock);
    }
    Debug::Trace(TraceLevel::Debug, "Setting Unlock Framerate to: %s\n", EnabledOrDisabled(unlock));
}

void FxHost::SetRenderOnDemand(RenderOnDemandState::Enum state) {
    AutoHostLock lock;
    // AsConfigured takes the value read from the properties, On gives true, and any other state
    // gives false.
    bool onDemand = state == RenderOnDemandState::AsConfigured ? m_renderOnDemand : state == RenderOnDemandState::On;
    // When this returns true the pace maker is left as it is and nothing is traced.
    if (IsOverridden(PropertyKeys::ENABLE_RENDER_ON_DEMAND, &onDemand)) {
        return;
    }
    if (m_paceMaker) {
        m_paceMaker->SetNotifyOnDemand(onDemand);
    }
    Debug::Trace(TraceLevel::Debug, "Setting Render On Demand to: %s\n", EnabledOrDisabled(onDemand));
}

void FxHost::SetRenderRelatedThreadPriorities(int priority) {
    AutoHostLock lock;
    // Remembered even when neither thread exists yet; those that do exist get the new priority at
    // once.
    m_renderThreadPriority = priority;
    if (m_renderThread) {
        Debug::Trace(TraceLevel::Info, "Setting Render Thread Priority to: %d\n", priority);
        m_renderThread->SetPriority(priority);
    }
    if (m_paceMaker) {
        Debug::Trace(TraceLevel::Info, "Setting FxPaceMaker Priority to: %d\n", priority);
        m_paceMaker->SetPriority(priority);
    }
}

void FxHost::PauseRendering() {
    AutoHostLock lock;
    // Ends any temporary switch made through SetRenderOnDemand() and goes back to the configured
    // value. That method takes the host lock again, so the lock has to allow nesting.
    SetRenderOnDemand(RenderOnDemandState::AsConfigured);
    m_paused = true;
    m_pauseResumeEvent.Signal();
}

void FxHost::ResumeRendering() {
    AutoHostLock lock;
    // Only a real pause moves the time. Paused at 1000 ms and resumed at 6000 ms, the next frame
    // counts from 6000 and animations do not jump by five seconds. Resuming while not paused
    // leaves m_lastUpdateMs alone.
    if (std::exchange(m_paused, false)) {
        m_lastUpdateMs = GetTimeMs();  // the pause is no part of the next frame's time
    }
    m_pauseResumeEvent.Signal();
}

bool FxHost::IsRenderingPaused() const {
    AutoHostLock lock;
    return m_paused;
}

void FxHost::TrimMemory() {
    Post(Rule::HostLock, [this] {
        const bool releasesTextures =
            PropertyManager::GetPropertyManager()->GetProperty(PropertyKeys::ENABLE_RELEASE_TEXTURE_ON_PAUSE, true);
        // Only the library's textures depend on the property and the preview mode; glyphs,
        // framebuffers, views and the device are trimmed in either case.
        if (releasesTextures && !InHostMode(HOST_MODE_PREVIEW)) {
            LibraryManager::Instance().GetCurrentTextureLibrary().ReleaseTexture();
        }
        GlyphCache::ReleaseAllTexture();
        FramebufferManager::Instance().TrimMemory();
        // GetViews() hands out references, so no view can be destroyed while the loop is using it.
        for (const auto& view : GetViews()) {
            view->TrimMemory();
        }
        if (m_device) {
            m_device->TrimMemory();
        }
    });
}

}
