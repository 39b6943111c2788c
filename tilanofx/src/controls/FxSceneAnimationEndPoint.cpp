#include "controls/FxSceneAnimationEndPoint.h"

#include "core/diagnostics/Trace.h"

namespace morvik::fx {

void FxSceneAnimationEndPoint::AttachChild(const Ref<FxNodeControl>& child) {
    if (m_container && fx_cast<FxScene>(child)) {
        m_isHome ? m_container->TakeBack_HostLocked(child) : m_container->AddChildNode_HostLocked(child);
    } else {
        Debug::Trace(TraceLevel::Error, "Attach child is fail due to invalid parent or child information\n");
    }
}

void FxSceneAnimationEndPoint::DetachChild(const Ref<FxNodeControl>& child) {
    if (m_container && fx_cast<FxScene>(child)) {
        m_container->RemoveChildNode_HostLocked(child);
        m_isHome = true;
    } else {
        Debug::Trace(TraceLevel::Error, "Detach child is fail due to invalid parent or child information\n");
    }
}

}
