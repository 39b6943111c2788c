/*
 * Loads scene files into trees of controls, binds them to nodes, and takes them apart again.
 * During a load the loader reports control records to OnControlLoaded, which creates the object by
 * its type id, gives it its attributes and binds it; LoadInternal then sets the root timeline and
 * marks the scene as loaded. Unload drops the timeline at once, but posts the controls' unload
 * events for later and keeps those controls until the next load. OnControlUpdated and
 * OnControlCleared replace or remove single controls. Loading, unloading and lookups run under the
 * host lock.
 */
#include "view/FxScene.h"

#include "content/LibraryManager.h"
#include "core/diagnostics/Trace.h"
#include "host/FxHost.h"
#include "host/SpriteRelinkVisitor.h"
#include "object/TypeRegistry.h"
#include "text/TextLayoutWorker.h"
#include "view/FxView.h"

namespace morvik::fx {

using namespace tilano;

namespace {

const TypeRegistration<FxScene> registration;

void BindToNode(FxObject* object, const Ref<Node>& node) {
    // Timeline controls are asked for first, as they need a Timeline and not just any node. If the
    // node is something else, the control is given null, so it ends up with no timeline at all.
    if (auto* timelineControl = fx_cast<FxTimelineControl>(object)) {
        const Ref<Timeline> timeline = tilano_cast<Timeline>(node);
        if (!timeline) {
            Debug::Trace(TraceLevel::Error, "[FxScene] Control '%s' needs a timeline, but its node is a %s\n",
                         object->GetName(), node->GetClassName());
        }
        timelineControl->SetTimeline(timeline);
    } else if (auto* nodeControl = fx_cast<FxNodeControl>(object)) {
        nodeControl->SetNode(node);
    }
}

// Once a scene has let go of its timeline, the control that hosts it could not find that, and would keep it for good.
void DetachFromContainer(const FxScene& scene) {
    const Ref<Node>& node = scene.GetNode();
    FxObject* parent = scene.GetParentDirect();  // null for one that is only seen until its glide ends
    // Detaches only if the scene has no parent or sits in a node control. Under a parent of
    // another kind the node stays where it is.
    if (node && node->GetParent() && (!parent || fx_cast<FxNodeControl>(parent))) {
        node->GetParent()->Detach(node);
    }
}

// False when the control rejects its attributes.
bool LoadAndBind(FxObject* object, const Ref<Node>& node, const ControlAttributes& attributes) {
    auto* control = fx_cast<FxControl>(object);
    // Attributes come before the node and the node before activation, so a control already knows
    // both when it enters the view. An object that is no control skips the first and last step and
    // is only bound.
    if (control && !control->OnLoad(attributes)) {
        Debug::Trace(TraceLevel::Error, "Control load handler fail\n");
        return false;
    }
    BindToNode(object, node);
    if (const Ref<FxView> view = control ? control->GetView() : nullptr) {
        control->Activate(view);  // one that is made below a view does not hear that it has entered it
    }
    return true;
}

}

// ---- Coming and going

FxScene::FxScene(FxObject* parent) : FxType(parent) {
    Debug::Trace(TraceLevel::Debug, "[FxScene] Constructor, this=%p\n", this);
}

FxScene::~FxScene() {
    Debug::Trace(TraceLevel::Debug, "[FxScene] Destructor, this=%p, m_fileName=%s\n", this, m_fileName);
    Unload_HostLocked();
}

Ref<FxScene> FxScene::CreateInstance(FxObject* parent) {
    const AutoHostLock lock;
    return MakeRef<NativeIdReferenced<FxScene>>(parent);
}

Ref<FxScene> FxScene::Create(const Ref<SceneLoader>& loader, bool visible) {
    const Ref<FxScene> scene = CreateInstance();
    return scene->Load(loader, visible) ? scene : nullptr;
}

Ref<FxScene> FxScene::Create(const String& path, bool visible) {
    return Create(SceneLoader::CreateInstance(path), visible);
}

Ref<FxScene> FxScene::Clone(const String& fileName, const Ref<Timeline>& timeline, bool visible) {
    if (!timeline) {
        return nullptr;
    }
    // The copy is recursive, so the new scene shares no nodes with the one it came from. The
    // loader is told not to reset it.
    const Ref<Timeline> copy = tilano_cast<Timeline>(timeline->CloneRecursive());
    return Create(SceneLoader::CreateInstance(fileName, copy, /*resetTimeline=*/false), visible);
}

void FxScene::DestroyScene() {
    CallAndWait(Rule::HostLock, [this] {
        Debug::Trace(TraceLevel::Debug, "[FxScene] DestroyScene, this=%p, m_fileName=%s\n", this, m_fileName);
        // The parent may hold the last reference, and leaving it would destroy the scene in the
        // middle of this function.
        const Ref<FxScene> held = this;
        LeaveParent_HostLocked();
        TreeDisposeNativeWeakId();
        m_onEnd(*this);
        // The scene's own end is announced first, then that of the controls anywhere below it, by
        // which time the scene has already left its parent.
        for (const auto& control : GetChildrenByType_HostLocked<FxControl>(kWholeSubtree)) {
            control->m_onEnd(*control);
        }
    });
}

void FxScene::LeaveParent_HostLocked() {
    // A node control also has the scene's node to let go of, which a plain change of parent would
    // not tell it.
    if (const Ref<FxNodeControl> parent = fx_cast<FxNodeControl>(GetParent_HostLocked())) {
        parent->RemoveChildNode(this);
    } else {
        Reparent(nullptr);
    }
}

// ---- Loading

bool FxScene::Load(const String& path, bool visible) {
    return Load(SceneLoader::CreateInstance(path), visible);
}

bool FxScene::Load(const Ref<SceneLoader>& loader, bool visible) {
    if (!loader) {
        return false;
    }
    return CallAndWait(Rule::HostLock, [&] {
        // Loading does not replace what is there; the scene has to be unloaded first.
        if (m_fileLoaded) {
            Debug::Trace(TraceLevel::Error, "Trying to load into a scene that is already loaded\n");
            return false;
        }
        Debug::Trace(TraceLevel::Debug, "Load: %s\n", loader->GetPath());
        AddSceneToDebugHost();
        return LoadInternal(*loader, visible);
    });
}

bool FxScene::LoadInternal(SceneLoader& loader, bool visible) {
    // The new controls are likely to have the names of the old, which would be found first.
    for (const Ref<FxControl>& control : std::exchange(m_unloadedControls, {})) {
        RemoveChild_HostLocked(control);
    }

    // Connected only for the length of this load, and disconnected before the result is looked at,
    // so that a failure leaves no connection behind.
    loader.m_controlLoaded.connect(this, &FxScene::OnControlLoaded);
    const bool loaded = loader.Load();
    loader.m_controlLoaded.disconnect(this, &FxScene::OnControlLoaded);
    if (!loaded) {
        Debug::Trace(TraceLevel::Error, "Timeline load failure\n");
        return false;
    }

    // The scene is a control too, and the file has no attributes for it, so it gets an empty set.
    OnLoad({});
    SetTimeline(loader.GetRootTimeline());
    SetVisibility_HostLocked(visible);
    PostLoad();
    // Comes after the timeline, the visibility and PostLoad, so that a reset returns to the
    // finished state and not to one halfway through.
    SaveStateForReset();

    m_fileName = loader.GetPath();
    // Set last, so lookups, updates and drawing treat the scene as not loaded until its tree is
    // complete.
    m_fileLoaded = true;
    Debug::Trace(TraceLevel::Debug, "[FxScene] LoadInternal, this=%p, m_fileName=%s\n", this, m_fileName);
    if (const Ref<FxNodeControl> container = fx_cast<FxNodeControl>(GetParent_HostLocked())) {
        container->AddChildNode(this);  // it had the scene, but no node of it to show
    }
    return true;
}

void FxScene::OnControlLoaded(const Ref<FxObject>& parent, const Ref<Node>& node, const Guid& typeId,
                              const ControlAttributes& attributes, Ref<FxObject>& control) {
    // A control without an enclosing control becomes a child of the scene itself.
    const Ref<FxObject> object = TypeRegistry::CreateObject(typeId, parent ? parent.get() : this);
    if (!object) {
        Debug::Trace(TraceLevel::Error, "Unable to create object for given type id:%s\n", typeId.ToString());
    } else if (LoadAndBind(object, node, attributes)) {
        // The loader gets the object back only when it was accepted. One that rejects its
        // attributes is taken out of the tree again below.
        control = object;
    } else {
        object->Reparent(nullptr);
    }
}

void FxScene::Unload() {
    CallAndWait(Rule::HostLock, [this] { Unload_HostLocked(); });
}

void FxScene::Unload_HostLocked() {
    // Stands before the check because a load that failed has added the scene as well, without
    // marking it as loaded.
    RemoveSceneFromDebugHost();
    if (!m_fileLoaded) {
        return;
    }
    Debug::Trace(TraceLevel::Debug, "[FxScene] Unload, set timeline=NULL, this=%p, m_fileName=%s\n", this, m_fileName);
    for (const auto& guest : GetChildrenByType_HostLocked<FxScene>(kChildrenOnly)) {
        guest->OnPreUnload();  // at once, or it would count as a control of the file
    }
    SetVisibility_HostLocked(false);
    m_fileName = u"";
    m_fileLoaded = false;
    // Needs the node, which is gone once the timeline is set to null on the next line.
    DetachFromContainer(*this);
    SetTimeline(nullptr);

    // Kept as children for now, because their events are still to come; the next load removes
    // them.
    m_unloadedControls = GetChildrenByType_HostLocked<FxControl>(kChildrenOnly);
    // The outer loop is over the events, so all controls are told of the coming unload before the
    // first is unloaded: for A and B the order is A pre, B pre, A, B. The calls hold the controls
    // and not the scene, which may be gone by then.
    for (const auto event : {&FxControl::OnPreUnload, &FxControl::OnUnload}) {
        for (const Ref<FxControl>& control : m_unloadedControls) {
            PostLater(Rule::HostLock, [control, event] { (control.get()->*event)(); });
        }
    }
    // Posted behind the unload events rather than run here, as the controls still hold on to their
    // resources at this point.
    PostLater(Rule::HostLock, [] { LibraryManager::StaticallyGarbageCollectSafely(/*collectSources=*/true); });
    PostLater(Rule::HostLock, [] { TextLayoutWorker::Instance().GarbageCollectionGlyphAtlas(); });
}

void FxScene::AddSceneToDebugHost() {
    if (const auto debugHost = FxHost::Instance().GetDebugHost()) {
        debugHost->AddScene(this);
    }
}

void FxScene::RemoveSceneFromDebugHost() {
    if (const auto debugHost = FxHost::Instance().GetDebugHost()) {
        debugHost->RemoveScene(this);
    }
}

// ---- Reading a part anew

void FxScene::OnControlUpdated(const Ref<FxObject>& parent, const Ref<Node>& node, const Guid& typeId,
                               const ControlAttributes& attributes, Ref<FxObject>& control) {
    const Ref<FxView> view = GetView();
    if (!view) {
        return;
    }
    // A control of the right type is kept and only loaded and bound again. One of another type is
    // replaced under the same parent, and a node without a control gets a new one.
    Ref<FxObject> object = view->FindControlByNode(node);
    if (!object) {
        object = TypeRegistry::CreateObject(typeId, parent ? parent : FindControlAround(*view, *node));
    } else if (object->GetTypeId() != typeId) {
        // Read before the control is detached, since afterwards the parent could no longer be
        // found.
        const Ref<FxObject> oldParent = object->GetParent();
        object->Reparent(nullptr);
        object = TypeRegistry::CreateObject(typeId, oldParent);
    }

    if (!object) {
        Debug::Trace(TraceLevel::Error, "Unable to create object for given type id\n");
    } else if (LoadAndBind(object, node, attributes)) {
        control = fx_cast<FxControl>(object);
    }
}

// The control of the nearest node, from this one up to the scene's timeline, that has any.
Ref<FxObject> FxScene::FindControlAround(FxView& view, Node& node) const {
    List<Ref<Node>> chain;
    // The chain leads outwards, so the first node with a control is the nearest. Null when there
    // is none, and the new object then has no parent.
    node.GetParents(GetNode(), chain);
    for (const Ref<Node>& around : chain) {
        if (Ref<FxObject> control = view.FindControlByNode(around)) {
            return control;
        }
    }
    return nullptr;
}

void FxScene::OnControlCleared(const Ref<Node>& node) {
    const Ref<FxView> view = GetView();
    const Ref<FxNodeControl> control = view ? view->FindControlByNode(node) : nullptr;
    // A scene is spared: it is the control of its own root timeline and must not be thrown out
    // when that node is cleared.
    if (control && !fx_cast<FxScene>(control)) {
        control->Reparent(nullptr);
    }
}

// ---- While it is loaded

void FxScene::Activate(const Ref<FxView>& view) {
    if (const Ref<Node>& root = GetNode()) {
        SpriteRelinkVisitor visitor(/*onlyMissing=*/true);  // a library may have come since it was loaded
        root->Accept(visitor);
    }
    FxTimelineControl::Activate(view);
}

Ref<FxControl> FxScene::FindControl(const String& name) const {
    return CallAndWait(Rule::HostLock, [&]() -> Ref<FxControl> {
        // Tells a scene that is not loaded, which is traced, from a name that does not exist,
        // which just gives null.
        if (!m_fileLoaded) {
            Debug::Trace(TraceLevel::Error, "Trying to find a control in scene that is not loaded\n");
            return nullptr;
        }
        return GetDescendant<FxControl>(name);
    });
}

String FxScene::GetLoadedFile() const {
    return CallAndWait(Rule::HostLock, [this] { return m_fileName; });
}

void FxScene::Update(GraphicsDevice& device, RealFloat elapsed) {
    // Both are needed: the timeline is already set while a load is finishing, and a loaded file
    // does not rule out that it is null.
    if (const Ref<Timeline> timeline = GetTimeline(); timeline && m_fileLoaded) {
        timeline->UpdateSynchronous(device, elapsed);
    }
}

void FxScene::Render(GraphicsDevice& device) {
    if (const Ref<Timeline> timeline = GetTimeline(); timeline && m_fileLoaded) {
        timeline->DrawSetup(device);
    }
}

void FxScene::Process(GraphicsDevice* device) {
    if (m_fileLoaded) {
        FxTimelineControl::Process(device);
    }
}

void FxScene::Emit(MemoryTracer* tracer) {
    FxTimelineControl::Emit(tracer);
    // The base class has reported its own part, so only what the scene adds to it is counted here.
    tracer->EmitAllocation(sizeof(FxScene) - sizeof(FxTimelineControl), MemoryType::Control);
    tracer->EmitAllocation(m_fileName, MemoryType::Control);
}

}
