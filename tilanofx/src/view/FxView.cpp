#include "view/FxView.h"

#include "core/diagnostics/Trace.h"
#include "graphics/GraphicsDevice.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "host/NativeIdReferenced.h"
#include "object/TypeRegistry.h"
#include "view/FxScene.h"

namespace morvik::fx {

namespace {

const TypeRegistration<FxView> registration;

}

Ref<FxView> FxView::CreateInstance(FxObject* /*parent*/) {
    const Ref<FxView> view = MakeRef<NativeIdReferenced<FxView>>();
    FxHost* host = FxHost::GetHost();
    if (!host || !host->AddView(view)) {
        return nullptr;
    }
    view->ResumeRendering();
    return view;
}

FxView::~FxView() {
    Dispose();
}

void FxView::Dispose() {
    CloseNativeWeakId();
    AutoHostLock lock;
    PauseRendering();
    for (const auto& scene : GetScenes_HostLocked()) {
        scene->Unload();
    }
    if (FxHost& host = FxHost::Instance(); host.IsHosted(this)) {
        host.RemoveView(this);
    }
}

void FxView::SetSurface(const ViewSurface& surface) {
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

void FxView::ReleaseSurface() {
    CallAndWait(Rule::HostLock, [this] {
        m_surface.window.reset();
        m_onSurfaceChanged(this);
    });
}

bool FxView::HasSurface() const {
    return CallAndWait(Rule::HostLock, [this] { return m_surface.window && m_surface.window->IsValid(); });
}

void FxView::PauseRendering() {
    SetRendering(false);
}

void FxView::ResumeRendering() {
    SetRendering(true);
}

void FxView::SetRendering(bool rendering) {
    Post(Rule::HostLock, this, [this, rendering] {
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
    Post(Rule::HostLock, this, [this] {
        for (const auto& scene : GetScenes_HostLocked()) {
            scene->OnTrimMemory();
        }
    });
}

Ref<FxNodeControl> FxView::FindControlByNode(const tilano::Node* node) const {
    return CallAndWait(Rule::HostLock, [&]() -> Ref<FxNodeControl> {
        for (const auto& control : GetChildrenByType_HostLocked<FxNodeControl>(kWholeSubtree)) {
            if (node && control->GetNode() == node) {
                return control;
            }
        }
        return nullptr;
    });
}

void FxView::Update(tilano::GraphicsDevice& device, RealFloat frameTime) {
    for (const auto& scene : GetScenes_HostLocked()) {
        scene->Update(device, frameTime);
    }
}

void FxView::Render(tilano::GraphicsDevice& device) {
    const auto scenes = GetScenes_HostLocked();  // their draws are played only at the end
    device.BeginScene();
    for (const auto& scene : scenes) {
        scene->Render(device);
    }
    device.EndScene(/*clear=*/true);
}

void FxView::Accept(tilano::NodeVisitor& visitor) {
    for (const auto& scene : GetScenes_HostLocked()) {
        scene->Accept(visitor);
    }
}

List<Ref<FxScene>> FxView::GetScenes_HostLocked() const {
    return GetChildrenByType_HostLocked<FxScene>(kChildrenOnly);
}

}
