/*
 * Carries the events of a scene's life from a control down to its child controls, and keeps the
 * active state in step with whether a view lies above. The plain handlers only call PassOn, and
 * the walk goes deeper because each child's handler does the same in turn. Activate and Deactivate
 * are also started by the parent-change hooks, which FxObject calls around a change in the tree.
 */
#include "object/FxControl.h"

#include "host/HostCalls.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"
#include "view/FxScene.h"
#include "view/FxView.h"

namespace morvik::fx {

using namespace tilano;

namespace {

const TypeRegistration<FxControl> registration;

// Accepts null, so the parent-change hooks can pass on a missing parent as it is.
Ref<FxView> ViewOf(const FxObject* object) {
    return object ? object->GetAncestorByType_HostLocked<FxView>(0) : nullptr;
}

}

FxControl::~FxControl() {
    FxView::ForgetControl_HostLocked(this);
}

Ref<FxView> FxControl::GetView() const {
    return CallAndWait(Rule::HostLock, [&] { return ViewOf(this); });
}

Ref<FxScene> FxControl::GetScene() const {
    return CallAndWait(Rule::HostLock, [&] { return GetAncestorByType_HostLocked<FxScene>(0); });
}

bool FxControl::OnLoad(const ControlAttributes& attributes) {
    if (const String* name = attributes.Find(attributes::kControlName)) {
        m_name.Set(*name);
    }
    return true;
}

Color FxControl::ParseColorProperty(const String& text) {
    constexpr String kVectorPrefix = u"Vector3:(";

    // The prefix is tested first because it contains a colon itself. "Vector3:(1, 0.5, 0)" becomes
    // "1", " 0.5" and " 0)", so reading a number has to cope with the space and the bracket.
    List<String> numbers =
        text.BeginsWith(kVectorPrefix) ? text.SubAfter(kVectorPrefix.size()).Tokenize(u",") : text.Tokenize(u":");
    // Makes the three indexes below valid: missing numbers become empty strings, and surplus ones
    // are dropped.
    numbers.resize(3);
    return {numbers[0].ToReal(), numbers[1].ToReal(), numbers[2].ToReal(), 1};
}

// A child that is no control keeps the event from its whole subtree.
template <class Event, class... Args>
void FxControl::PassOn(Event event, const Args&... arguments) {
    ForEachChild([&](FxObject& child) {
        FxControl* control = fx_cast<FxControl>(&child);
        // The handler of an earlier child may have moved this one away, and then its events are no
        // longer this control's to pass on.
        if (control && control->GetParentDirect() == this) {
            (control->*event)(arguments...);
        }
    });
}

void FxControl::PostLoad() {
    PassOn(&FxControl::PostLoad);
}

void FxControl::OnPreUnload() {
    PassOn(&FxControl::OnPreUnload);
}

void FxControl::OnUnload() {
    // Listeners hear of the end before the children are unloaded.
    m_onEnd(*this);
    PassOn(&FxControl::OnUnload);
}

void FxControl::OnFreeze() {
    PassOn(&FxControl::OnFreeze);
}

void FxControl::OnThaw() {
    PassOn(&FxControl::OnThaw);
}

void FxControl::OnPauseRendering() {
    PassOn(&FxControl::OnPauseRendering);
}

void FxControl::OnResumeRendering() {
    PassOn(&FxControl::OnResumeRendering);
}

void FxControl::OnTrimMemory() {
    PassOn(&FxControl::OnTrimMemory);
}

void FxControl::StopDescendants() {
    PassOn(&FxControl::StopDescendants);
}

void FxControl::Activate(const Ref<FxView>& view) {
    // An active control does not pass the event on again. A child that is attached later is
    // activated by its own PostParentChanged instead.
    if (!m_active) {
        PassOn(&FxControl::Activate, view);
        m_active = true;
    }
}

void FxControl::Deactivate(const Ref<FxView>& view) {
    if (m_active) {
        m_active = false;
        PassOn(&FxControl::Deactivate, view);
    }
}

// Runs while the control is still linked to its old parent, so code in Deactivate can still reach
// the view through the tree.
void FxControl::PreParentChanged(FxObject* oldParent, FxObject* /*newParent*/) {
    if (const Ref<FxView> view = ViewOf(oldParent)) {
        Deactivate(view);
        Dirty::SetDirty();
    }
}

void FxControl::PostParentChanged(FxObject* /*oldParent*/, FxObject* newParent) {
    if (const Ref<FxView> view = ViewOf(newParent)) {
        Activate(view);
        if (view->IsRendering()) {
            OnResumeRendering();  // it may have been taken out of a view that was paused
        }
        Dirty::SetDirty();
    }
}

void FxControl::Emit(MemoryTracer* tracer) {
    FxObject::Emit(tracer);
    // The base has already counted its own part, so only what this class adds is counted here.
    tracer->EmitAllocation(sizeof(FxControl) - sizeof(FxObject), MemoryType::Control);
    tracer->EmitAllocation(GetName(), MemoryType::Control);
}

}
