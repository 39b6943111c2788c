#pragma once

#include "core/math/Color.h"
#include "host/HostLock.h"
#include "host/ids/NativeIdReferenced.h"
#include "object/ControlAttributes.h"
#include "object/FxObject.h"
#include "object/ObjectName.h"
#include "object/TouchTypes.h"

namespace morvik::tilano {
class Node;
}

namespace morvik::fx {

class FxScene;
class FxView;
class SensorData;
class Stroke;
struct TouchHandlerDetails;

// An object that takes part in the life of a scene. That life runs: construction under its parent, OnLoad, binding
// to a node, PostLoad once the whole file is read, Activate and Deactivate as the scene enters and leaves a view,
// OnPreUnload, OnUnload.
//
// The virtual operations are called under the host lock, except OnSensor.
class FxControl : public FxType<FxControl, FxObject> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxControl, u"morvik::fx::FxControl"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxControl"> s_javaWrapperClass{};

    ~FxControl() override;

    // The attribute "Control Name".
    String GetName() const override { return m_name.Get(); }

    // The nearest at or above the control, or null. Any thread; they wait.
    Ref<FxView> GetView() const;
    Ref<FxScene> GetScene() const;

    // False gives the control up.
    virtual bool OnLoad(const ControlAttributes& attributes);
    // What the authoring tool wants to see in its live preview.
    virtual bool SetPreviewState(const ControlAttributes& /*state*/) { return true; }
    // An attribute such as "1:0.5:0" or "Vector3:(1, 0.5, 0)", as an opaque colour. A missing number is 0.
    static Color ParseColorProperty(const String& text);

    // ---- Events that are passed on to the child controls. An override calls its base to keep them flowing.

    virtual void PostLoad();
    virtual void OnPreUnload();
    virtual void OnUnload();
    virtual void OnFreeze();
    virtual void OnThaw();
    virtual void OnPauseRendering();
    virtual void OnResumeRendering();
    virtual void OnTrimMemory();
    virtual void StopDescendants();

    // Children are active before their parent, and inactive after it. A control that is constructed under a parent
    // in a view stays inactive until it is attached anew, or its scene binds it to its node.
    virtual void Activate(const Ref<FxView>& view);
    virtual void Deactivate(const Ref<FxView>& view);
    bool IsActive() const { return m_active; }

    // ---- Input, for controls that have registered with their view

    // `timerIndex` is -1 for all events but Timer.
    virtual TouchResult::Enum OnTouch(const Ref<Stroke>& /*stroke*/, TouchEvent::Enum /*event*/,
                                      const Ref<tilano::Node>& /*node*/, bool /*hitInside*/, int /*timerIndex*/) {
        return TouchResult::NotHandled;
    }
    virtual void PreFilterHandlers(const List<TouchHandlerDetails>& /*handlers*/) {}
    virtual void PostFilterHandlers(const List<TouchHandlerDetails>& /*handlers*/) {}
    // On the thread that reports the value, which must not wait for the render thread.
    virtual void OnSensor(const SensorData& /*data*/) {}

    TouchOpacity::Enum GetTouchOpacity() const { return m_touchOpacity; }
    void SetTouchOpacity(TouchOpacity::Enum opacity) { m_touchOpacity = opacity; }

    void Emit(tilano::MemoryTracer* tracer) override;

protected:
    explicit FxControl(FxObject* parent = nullptr) : FxType(parent) {}

    // The body of a CreateInstance. Under the host lock, so that no frame meets a half-built control in the tree.
    template <class Control>
    static Ref<Control> CreateControl(FxObject* parent) {
        const AutoHostLock lock;
        return MakeRef<NativeWeakIdReferenced<Control>>(parent);
    }

    void PreParentChanged(FxObject* oldParent, FxObject* newParent) override;
    void PostParentChanged(FxObject* oldParent, FxObject* newParent) override;

private:
    template <class Event, class... Args>
    void PassOn(Event event, const Args&... arguments);

    ObjectName m_name;
    std::atomic<TouchOpacity::Enum> m_touchOpacity = TouchOpacity::Normal;
    bool m_active = false;
};

}
