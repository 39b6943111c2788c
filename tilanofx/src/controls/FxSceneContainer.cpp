/*
 * Keeps a node control in the middle of the area that layout gives the container. Setters,
 * batches, scene files and animation end points all lead to AddChildNode_HostLocked, which evicts
 * the present control and places the new one; RemoveChildNode_HostLocked undoes the placing. Calls
 * from any thread take the host lock and hand over to the _Inner methods, which expect it to be
 * held. PostLoad starts listening for layout, and from then on OnLaidOut centres again what came
 * into an area that layout had already changed.
 */
#include "controls/FxSceneContainer.h"

#include "animation/FxControlsAnimation.h"
#include "content/IHostInterface.h"
#include "controls/FxSceneAnimationEndPoint.h"
#include "core/callables/ScopeExit.h"
#include "core/diagnostics/Trace.h"
#include "core/io/Path.h"
#include "host/FxHost.h"
#include "object/TypeRegistry.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

const TypeRegistration<FxSceneContainer> registration;

// By such a name a scene file asks that no step of a move into the container is skipped.
constexpr String kMainContainerPrefix = u"scenecontainer.container_main_";

String NodeNameOf(const FxNodeControl& control) {
    return control.GetNode() ? control.GetNode()->Name.Value() : u"";
}

// In the area that layout gives the parent. A node that is no timeline stays where it is.
void CenterScene(const FxTimelineControl& parent, const FxNodeControl& control) {
    const Ref<Timeline> around = parent.GetTimeline();
    const Ref<Timeline> timeline = tilano_cast<Timeline>(control.GetNode());
    if (!around || !timeline) {
        return;
    }
    // The designed size plus what layout added. A 400 x 200 area that grew by 100 x 0 is 500 x
    // 200, so a 300 x 100 scene goes to (100, 50, 0); one that is 600 wide goes to x = -50 and
    // sticks out equally on both sides.
    const auto [width, height] = ToSizeF(around->Dimensions.Value());
    const Vector3 area = Vector3{width, height, 0} + around->GetLayoutSizeOffset();
    const Vector3 size = timeline->GetActualSize();
    timeline->Position.SetConstant({(area.x - size.x) * 0.5f, (area.y - size.y) * 0.5f, 0});
}

// In an area that has grown so much. Without an alignment, the scene's offsets are the application's.
void LayOutScene(const FxNodeControl& control, const Vector3& growth) {
    const Ref<Timeline> timeline = tilano_cast<Timeline>(control.GetNode());
    if (timeline && timeline->LayoutAlignment.Value() != Alignment()) {
        timeline->FollowGrowth(growth);
        timeline->SetLayoutPositionOffset({});  // CenterScene gives it its place
    }
}

// Null also for a file that has itself as a default scene, by whatever way. Under the host lock.
Ref<FxScene> LoadHostedScene(const String& path) {
    // Works as a stack, since containers inside a scene load their own default scenes before the
    // outer load returns. If a hosts b and b hosts a, the list holds a and b when a is asked for
    // again, and that innermost container stays empty. Canonical paths make two spellings of one
    // file the same.
    static List<String>& pathsBeingLoaded = *new List<String>;
    const String place = CanonicalPath(path);
    if (pathsBeingLoaded.Contains(place)) {
        Debug::Trace(TraceLevel::Error, "[FxSceneContainer] The scene %s would contain itself\n", path);
        return nullptr;
    }
    pathsBeingLoaded.push_back(place);
    const ScopeExit done([] { pathsBeingLoaded.pop_back(); });
    return FxScene::Create(path, /*visible=*/true);
}

// Runs `change` with the index of each of the first `count` containers that is not null, all between two frames.
template <class Change>
void ChangeTogether(const List<Ref<FxSceneContainer>>& containers, size_t count, Change change) {
    // One wait around the whole loop, not one for each container, keeps frames out. With three
    // containers and two scenes the third keeps what it has; a surplus scene is ignored.
    CallAndWait(Rule::HostLock, [&] {
        for (size_t index = 0; index < std::min(count, containers.size()); ++index) {
            if (containers[index]) {
                change(*containers[index], index);
            }
        }
    });
}

}

Ref<FxSceneContainer> FxSceneContainer::CreateInstance(FxObject* parent) {
    return CreateControl<FxSceneContainer>(parent);
}

FxSceneContainer::~FxSceneContainer() {
    StopListening();
}

void FxSceneContainer::StopListening() {
    if (GetNode()) {
        GetNode()->OnLayoutSizeOffset().disconnect(this, &FxSceneContainer::OnLaidOut);
    }
}

// ---- From any thread

void FxSceneContainer::SetNodeControl(const Ref<FxNodeControl>& control) {
    CallAndWait(Rule::HostLock, [&] { SetScene_Inner(control); });
}

Ref<FxScene> FxSceneContainer::GetScene() const {
    return GetChildByType<FxScene>(0, kChildrenOnly);
}

void FxSceneContainer::RemoveScene() {
    CallAndWait(Rule::HostLock, [&] { RemoveScene_Inner(); });
}

void FxSceneContainer::MoveScene(const Ref<FxObject>& target) {
    CallAndWait(Rule::HostLock, [&] { MoveScene_Inner(target); });
}

void FxSceneContainer::BatchSetScenes(const List<Ref<FxSceneContainer>>& containers, const List<Ref<FxScene>>& scenes) {
    ChangeTogether(containers, scenes.size(),
                   [&](FxSceneContainer& container, size_t index) { container.SetScene_Inner(scenes[index]); });
}

void FxSceneContainer::BatchRemoveScenes(const List<Ref<FxSceneContainer>>& containers) {
    ChangeTogether(containers, containers.size(),
                   [](FxSceneContainer& container, size_t) { container.RemoveScene_Inner(); });
}

void FxSceneContainer::BatchMoveScenes(const List<Ref<FxSceneContainer>>& containers,
                                       const List<Ref<FxObject>>& targets) {
    ChangeTogether(containers, targets.size(),
                   [&](FxSceneContainer& container, size_t index) { container.MoveScene_Inner(targets[index]); });
}

// ---- Hosting

Ref<FxNodeControl> FxSceneContainer::GetHostedControl() const {
    return GetChildByType_HostLocked<FxNodeControl>(0, kChildrenOnly);
}

void FxSceneContainer::SetScene_Inner(const Ref<FxNodeControl>& control) {
    // Null does not empty the container: what it hosts stays. RemoveScene is the way to clear it.
    if (!control) {
        Debug::Trace(TraceLevel::Error, "Scene container cannot bind null scene\n");
        return;
    }
    Debug::Trace(TraceLevel::Debug, "FxSceneContainer[%s](%p)::SetScene_Inner([%s](%p))\n", GetName(), this,
                 NodeNameOf(*control), control.get());
    AddChildNode_HostLocked(control);
}

void FxSceneContainer::RemoveScene_Inner() {
    if (const Ref<FxNodeControl> hosted = GetHostedControl()) {
        Debug::Trace(TraceLevel::Debug, "FxSceneContainer[%s](%p)::RemoveScene_Inner()[%s](%p)\n", GetName(), this,
                     NodeNameOf(*hosted), hosted.get());
        RemoveChildNode_HostLocked(hosted);
    }
}

void FxSceneContainer::MoveScene_Inner(const Ref<FxObject>& target) {
    const Ref<FxNodeControl> hosted = GetHostedControl();
    if (!hosted) {
        return;
    }
    // Tested before anything is taken out, so a refused move leaves the scene where it is and no
    // loop of parents arises.
    if (target && (target == hosted || target->IsAncestor(hosted))) {
        Debug::Trace(TraceLevel::Error, "[FxSceneContainer] A scene cannot be moved into itself\n");
        return;
    }
    RemoveChildNode_HostLocked(hosted);
    if (const Ref<FxTimelineControl> newParent = fx_cast<FxTimelineControl>(target)) {
        // Only after the removal, which sets the position back to zero and would wipe this one.
        CenterScene(*newParent, *hosted);
        newParent->AddChildNode(hosted);
    }
}

void FxSceneContainer::AddChildNode_HostLocked(const Ref<FxNodeControl>& child) {
    // Asked first, so that a refused child stays with its old parent and the hosted one stays
    // here.
    if (!MayAdopt_HostLocked(child)) {
        return;
    }
    // Taking the child from its old parent comes before RemoveScene_Inner, so a child that is
    // hosted here already is removed once and then added afresh.
    if (const Ref<FxTimelineControl> oldParent = fx_cast<FxTimelineControl>(child->GetParent_HostLocked())) {
        oldParent->RemoveChildNode(child);
    }
    RemoveScene_Inner();
    // Needs the removals behind it, as RemoveChildNode_HostLocked resets the position, and comes
    // before the child is added, so that it is not attached out of place.
    PlaceInMiddle(*child);
    FxTimelineControl::AddChildNode_HostLocked(child);
}

void FxSceneContainer::RemoveChildNode_HostLocked(const Ref<FxNodeControl>& child) {
    FxTimelineControl::RemoveChildNode_HostLocked(child);
    if (const Ref<Timeline> timeline = child ? tilano_cast<Timeline>(child->GetNode()) : nullptr) {
        // Following a growth of zero takes back what this area gave, so the scene does not carry
        // it to its next parent. The position goes back to zero for the same reason.
        if (IsGrown()) {
            LayOutScene(*child, {});
        }
        timeline->Position.SetConstant({});
    }
}

// While layout has not changed the area, a scene keeps what the application's own layout gives it.
bool FxSceneContainer::IsGrown() const {
    return GetNode() && GetNode()->GetLayoutSizeOffset() != Vector3();
}

void FxSceneContainer::PlaceInMiddle(const FxNodeControl& control) {
    // Remembered for OnLaidOut, which leaves a control alone when it came before layout changed
    // the area.
    m_placedInGrownArea = IsGrown();
    if (m_placedInGrownArea) {
        LayOutScene(control, GetNode()->GetLayoutSizeOffset());
    }
    CenterScene(*this, control);
}

// What was placed in the area as it was designed stays, or does as its own alignment asks.
void FxSceneContainer::OnLaidOut(const Vector3& growth) {
    if (const Ref<FxNodeControl> hosted = m_placedInGrownArea ? GetHostedControl() : nullptr) {
        LayOutScene(*hosted, growth);
        CenterScene(*this, *hosted);
    }
}

bool FxSceneContainer::HostSceneFile(const String& path) {
    // An empty path and a failed load both give false and leave the present control in place.
    const Ref<FxScene> scene = path.empty() ? nullptr : LoadHostedScene(path);
    if (scene) {
        SetScene_Inner(scene);
    }
    return scene != nullptr;
}

// ---- Animating a scene here

Ref<FxControlsAnimation> FxSceneContainer::CreateControlAnimation(RealFloat duration, const Ref<FxScene>& scene) {
    return CallAndWait(Rule::HostLock, [&]() -> Ref<FxControlsAnimation> {
        // The end point comes from the container that hosts the scene now. MayAdopt_HostLocked is
        // asked here already, because AddChildNode_HostLocked would later refuse without telling
        // the caller.
        const auto origin = scene ? dynamic_pointer_cast<FxContainerBase>(scene->GetParent_HostLocked()) : nullptr;
        const Ref<IFxAnimationEndPoint> from = origin ? origin->GetAnimationEndPointByChild(scene) : nullptr;
        if (!from || !MayAdopt_HostLocked(scene)) {
            return nullptr;
        }
        AnimationParameters parameters;
        parameters.SetDuration(duration);
        parameters.AddMappedScene(scene, from, MakeRef<FxSceneAnimationEndPoint>(this));

        const Ref<FxControlsAnimation> animation = FxControlsAnimation::CreateAnimation();
        if (GetName().BeginsWithCaseless(kMainContainerPrefix) && !FxHost::Instance().IsLowFps()) {
            Debug::Trace(TraceLevel::Debug, "[%s]FxSceneContainer::CreateControlAnimation setFrameBase\n", GetName());
            animation->SetFrameBase(true);
        }
        return animation->BeginAnimation(parameters) ? animation : nullptr;
    });
}

Ref<IFxAnimationEndPoint> FxSceneContainer::GetAnimationEndPointByChild(const Ref<FxNodeControl>& child) {
    return child && child == GetHostedControl() ? MakeRef<FxSceneAnimationEndPoint>(this) : nullptr;
}

// ---- The life of a scene

bool FxSceneContainer::OnLoad(const ControlAttributes& attributes) {
    // Only noted here; the file is loaded in PostLoad. Without the attribute the path stays as it
    // was, empty at first.
    if (const String* path = attributes.Find(kDefaultScene)) {
        m_defaultScenePath = *path;
    }
    return FxTimelineControl::OnLoad(attributes);
}

// The default scene comes last: its controls have had their PostLoad when it arrives.
void FxSceneContainer::PostLoad() {
    FxTimelineControl::PostLoad();
    if (GetNode()) {
        GetNode()->OnLayoutSizeOffset().connect(this, &FxSceneContainer::OnLaidOut);
    }
    HostSceneFile(m_defaultScenePath);
}

void FxSceneContainer::OnUnload() {
    // Before the base class, while GetNode() can still reach the signal.
    StopListening();
    FxTimelineControl::OnUnload();
}

void FxSceneContainer::Reset() {
    const Ref<FxScene> scene = GetScene();
    // A scene from the default path stays and is reset in place; anything else is replaced. The
    // removal cannot be left to HostSceneFile, which keeps the old control when the path is empty
    // or the load fails.
    if (!scene || m_defaultScenePath.empty() || scene->GetLoadedFile() != m_defaultScenePath) {
        RemoveScene_Inner();
        HostSceneFile(m_defaultScenePath);
    }
    FxTimelineControl::Reset();
    // The scene has just gone back to where it stood before any container had it.
    if (const Ref<FxNodeControl> hosted = GetHostedControl()) {
        PlaceInMiddle(*hosted);
    }
}

bool FxSceneContainer::SetPreviewState(const ControlAttributes& state) {
    if (!IsHostInMode(HOST_MODE_PREVIEW)) {
        return true;
    }
    // A path that is given but cannot be shown, an empty one included, fails the whole state
    // before the base class sees it. Outside preview mode the state is ignored and counts as
    // success.
    if (const String* path = state.Find(kPreviewScene); path && !HostSceneFile(*path)) {
        return false;
    }
    return FxTimelineControl::SetPreviewState(state);
}

void FxSceneContainer::Emit(MemoryTracer* tracer) {
    FxTimelineControl::Emit(tracer);
    tracer->EmitAllocation(sizeof(FxSceneContainer) - sizeof(FxTimelineControl), MemoryType::Control);
    tracer->EmitAllocation(m_defaultScenePath, MemoryType::Control);
}

}
