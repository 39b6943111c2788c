/*
 * Wraps the draw setup of a timeline's children in pushes and pops on the device. PostDrawChildren
 * undoes the groups of PreDrawChildren from the last to the first. The pops look at the timeline's
 * members again, so its camera, depth test, lights and effects must stay the same in between. The
 * camera noted on the way serves GetRenderCamera later.
 */
#include "scene/timeline/Timeline.h"

#include "scene/lights/AmbientLight.h"
#include "scene/lights/ParallelLight.h"

#include "graphics/GraphicsDevice.h"

#include <utility>

// What a timeline puts in force on the device while its children set up their draws.
namespace morvik::tilano {

void Timeline::DrawSetup(GraphicsDevice& device) {
    // The old value is put back at the end, and not false: if the timeline is entered again while
    // it draws, the inner pass leaves the flag set for the outer one.
    const bool nested = std::exchange(m_settingUpDraws, true);
    PreDrawChildren(device);
    PolicyDraw(device);
    PostDrawChildren(device);
    m_settingUpDraws = nested;
}

void Timeline::PreDrawChildren(GraphicsDevice& device) {
    // Noted before PushView, so this is the camera that came from outside, not the timeline's own.
    if (Camera* active = device.GetActiveCamera(); active != m_drawTimeCamera) {
        m_drawTimeCamera = active;
    }
    PushView(device);
    if (DepthTest.Value() != DepthTestMode::Inherit) {
        device.PushDepthTestFlag(DepthTest.Value() == DepthTestMode::On);
    }
    if (HasMask()) {
        device.PushMasks(GetMasks(), GetCarrier().GetWorldMatrix() * device.GetViewMatrix(), CalculateLayoutScale());
    }
    device.PushHighlighting(this);
    PushLights(device);
    PushEffects(device);
}

void Timeline::PostDrawChildren(GraphicsDevice& device) {
    PopEffects(device);
    PopLights(device);
    device.PopHighlighting(this);
    device.PopMasks(GetMasks());
    if (DepthTest.Value() != DepthTestMode::Inherit) {
        device.PopDepthTestFlag();
    }
    PopView(device);
}

void Timeline::PushView(GraphicsDevice& device) const {
    if (m_camera) {
        device.PushCamera(m_camera);
    }
    device.PushCameraDepth(TwoDimension.Value());
    device.SetCameraDepth(TwoDimension.Value());
}

void Timeline::PopView(GraphicsDevice& device) const {
    device.PopCameraDepth(TwoDimension.Value());
    if (m_camera) {
        device.PopCamera();
    }
}

void Timeline::PolicyDraw(GraphicsDevice& device) {
    device.DrawSetupOfChildren(*this);
}

void Timeline::PushLights(GraphicsDevice& device) {
    for (Light* light : m_lights) {
        if (auto* ambient = tilano_cast<AmbientLight>(light)) {
            device.PushAmbientLight(ambient);
        } else if (auto* parallel = tilano_cast<ParallelLight>(light)) {
            device.PushDirLight(parallel);
        }
    }
}

void Timeline::PopLights(GraphicsDevice& device) {
    for (Light* light : m_lights) {
        if (tilano_cast<AmbientLight>(light)) {
            device.PopAmbientLight();
        } else if (tilano_cast<ParallelLight>(light)) {
            device.PopDirLight();
        }
    }
}

// The parent goes first: for A holding B holding C the order is A, B, C, and PopLightsAround runs
// C, B, A. The climb ends at the first parent that is not a timeline.
void Timeline::PushLightsAround(GraphicsDevice& device) {
    if (auto* parent = tilano_cast<Timeline>(GetParent())) {
        parent->PushLightsAround(device);
    }
    PushLights(device);
}

void Timeline::PopLightsAround(GraphicsDevice& device) {
    PopLights(device);
    if (auto* parent = tilano_cast<Timeline>(GetParent())) {
        parent->PopLightsAround(device);
    }
}

void Timeline::PushEffects(GraphicsDevice& device) {
    for (const Ref<Effect>& effect : GetEffects()) {
        effect->Push(device);
    }
}

void Timeline::PopEffects(GraphicsDevice& device) {
    for (const Ref<Effect>& effect : GetEffects()) {
        effect->Pop(device);
    }
}

// A camera set on this timeline or its nearest ancestor wins over one noted while drawing, even if
// that was noted nearer. Failing that, the nearest noted camera is returned, or null if there is
// none.
Ref<Camera> Timeline::GetRenderCamera() const {
    Camera* lastDrawnThrough = nullptr;
    for (const Timeline* timeline = this; timeline; timeline = tilano_cast<Timeline>(timeline->GetParent())) {
        if (timeline->m_camera) {
            return timeline->m_camera;
        }
        if (!lastDrawnThrough) {
            lastDrawnThrough = timeline->m_drawTimeCamera;
        }
    }
    return lastDrawnThrough;
}

}
