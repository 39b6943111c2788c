/*
 * Moves controls to their new places at once and lets nodes in the tree show them gliding there.
 * BeginAnimation takes the parameters, connects a play state and heads for 1; plays then run that
 * state, and one that goes once to 0 or 1 also decides on which side the controls belong. An end
 * at 1, Stop, Reset or End finishes the animation for good, while an end at 0 leaves it Home, from
 * where a play can set off again. Percentages may queue up to be shown one a frame. The play state
 * exists only from the beginning to the finish, so m_state is tested before it is used.
 */
#include "animation/FxControlsAnimation.h"

#include "core/diagnostics/Trace.h"
#include "host/FxHost.h"
#include "host/ids/NativeIdReferenced.h"
#include "object/TypeRegistry.h"

#include <algorithm>

namespace morvik::fx {

using namespace tilano;

namespace {

const TypeRegistration<FxControlsAnimation> registration;

}

Ref<FxControlsAnimation> FxControlsAnimation::CreateAnimation() {
    return MakeRef<NativeIdReferenced<FxControlsAnimation>>();
}

FxControlsAnimation::~FxControlsAnimation() {
    Debug::Trace(TraceLevel::Debug, "%s (%d) fxControlsAnimation=%p, m_State=%d\n", __func__, __LINE__, this, m_state);
    // The host and the play state were connected with a plain pointer to this object, so Clear has
    // to cut those connections before it is gone.
    RemoveFromTree();
    Clear();
}

template <class Work>
void FxControlsAnimation::Request(Work work) {
    // The state is tested when the work runs rather than when it is asked for. What was posted
    // before a finish and arrives after it is dropped without a message, and so is what arrives at
    // Home.
    Post(Rule::Timeline, Ref(this), [this, work = std::move(work)] {
        if (m_state == State::Begun) {
            work();
        }
    });
}

// ---- Beginning

bool FxControlsAnimation::BeginAnimation(const AnimationParameters& parameters) {
    return CallAndWait(Rule::Timeline, [&] {
        // An animation begins once only: a finished one refuses as well, since no path leads back
        // to NotBegun.
        if (m_state != State::NotBegun) {
            return false;
        }
        m_parameters = parameters;
        ClaimNodes();
        m_playState = MakeRef<AnimationPlayState>();
        m_playState->OnIteration.connect(this, &FxControlsAnimation::OnLooped);
        m_playState->OnCompletion.connect(this, &FxControlsAnimation::OnEnd);
        FxHost::Instance().m_onPictureExpected.connect(this, &FxControlsAnimation::SkipToNewestPercentage);
        // The controls change places now, before any play, and the play only shows the way there.
        HeadFor(1);
        m_state = State::Begun;
        return true;
    });
}

// Claims what the animation changes itself, the timelines that jump and the scenes that move.
// Controls that merely glide are not claimed.
void FxControlsAnimation::ClaimNodes() {
    const auto claim = [this](FxNodeControl* control) {
        if (control) {
            AddNodePtr(control->GetNode());
            EndWith(*control);
        }
    };
    for (const auto& jump : m_parameters.m_markerJumps) {
        claim(jump.control);
    }
    for (const auto& mapped : m_parameters.m_mappedScenes) {
        claim(mapped.scene);
    }
}

void FxControlsAnimation::AllocateControlNodes() {
    // Scenes come first and controls after them, the order by which InjectControls finds the owner
    // of each node. With 2 scenes and 3 controls, node 3 belongs to control 1.
    const size_t count = m_parameters.m_mappedScenes.size() + m_parameters.m_controls.size();
    for (size_t index = 0; index < count; ++index) {
        m_nodes.push_back(controls::FxControlsAnimationNode::CreateInstance(m_playState));
        // HeadFor may have been turned away while a node was followed. This repeats the last wish
        // as soon as the node can decide.
        m_nodes.back()->OnDecisive().connect([this] { HeadFor(m_askedHeading); });
    }
}

void FxControlsAnimation::InjectControls() {
    const size_t scenes = m_parameters.m_mappedScenes.size();
    for (size_t index = 0; index < m_nodes.size(); ++index) {
        const bool isScene = index < scenes;
        FxControl* control =
            isScene ? m_parameters.m_mappedScenes[index].scene.get() : m_parameters.m_controls[index - scenes].get();
        // Null and controls without a node leave their place in m_nodes unused, so that the
        // indices of the others still match.
        if (auto* nodeControl = fx_cast<FxNodeControl>(control)) {
            m_nodes[index]->InsertIntoTree(nodeControl);
        } else {
            Debug::Trace(TraceLevel::Debug,
                         isScene ? "%s (%d) fxControlsAnimation=%p Missing Scene %d\n"
                                 : "%s (%d) fxControlsAnimation=%p Missing Control %d\n",
                         __func__, __LINE__, this, index);
        }
    }
}

// ---- Where the controls belong

void FxControlsAnimation::HeadFor(RealFloat end) {
    // Kept before the test below, so that a wish that cannot be met now is still known when
    // OnDecisive fires.
    m_askedHeading = end;
    const auto isFollowed = [](const auto& node) { return node->IsFollowed(); };
    if (end == m_heading || std::ranges::any_of(m_nodes, isFollowed)) {
        return;
    }
    // Set before ReparentControls, which reads the direction from it. The first places are found
    // before that too, while the controls still hang under their old parents.
    m_heading = end;
    FindFirstPlaces();
    const bool hasMoved = ReparentControls();
    end == 0 ? UndoMarkers() : SetMarkers();
    if (hasMoved && m_nodes.empty()) {  // the controls are still shown where they were
        AllocateControlNodes();
        InjectControls();
    }
    // Nodes that were there already turn round here. If every scene has been put elsewhere and
    // there were no nodes, none are made and this does nothing.
    for (const auto& node : m_nodes) {
        node->HeadFor(end);
    }
}

// What has not been shown yet sets off from where it would be.
void FxControlsAnimation::FindFirstPlaces() {
    const auto find = [](const Ref<FxNodeControl>& control) {
        if (TransformNode* node = control ? control->GetTransformNode() : nullptr) {
            node->FindFirstPlace();
        }
    };
    for (const auto& mapped : m_parameters.m_mappedScenes) {
        find(mapped.scene);
    }
    for (const auto& control : m_parameters.m_controls) {
        find(fx_cast<FxNodeControl>(control));
    }
}

// A scene that the application has put elsewhere meanwhile stays there. False when that goes for all of them.
bool FxControlsAnimation::ReparentControls() {
    // Without scenes nothing can have been put elsewhere, so controls and markers alone still
    // count as moved.
    bool hasMoved = m_parameters.m_mappedScenes.empty();
    for (const auto& [scene, from, to] : m_parameters.m_mappedScenes) {
        // On the way to 0 the scene is taken from its destination, on the way to 1 from its
        // origin. If it is not a child there, the detaching fails and the scene is left alone.
        if ((m_heading == 0 ? to : from)->DetachChild(scene)) {
            controls::FxControlsAnimationNode::MoveToNewParent(scene, m_heading == 0 ? *from : *to);
            hasMoved = true;
        }
    }
    return hasMoved;
}

// From anywhere.
void FxControlsAnimation::UndoReparentControls() {
    for (const auto& mapped : m_parameters.m_mappedScenes) {
        controls::FxControlsAnimationNode::MoveToNewParent(mapped.scene, *mapped.from);
    }
}

void FxControlsAnimation::SetMarkers() {
    for (auto& [control, markerName, frameBefore] : m_parameters.m_markerJumps) {
        if (const std::optional<Marker> marker = control ? control->GetMarker(markerName) : std::nullopt) {
            // Read before the jump, or UndoMarkers would go back to the marker itself. A jump
            // whose marker is missing gets no frame here.
            frameBefore = control->GetFrame();
            control->SetFrame(static_cast<RealFloat>(marker->startFrame));
        } else {
            Debug::Trace(TraceLevel::Error, "FxControlsAnimation: Mising marker %s\n", markerName);
        }
    }
}

void FxControlsAnimation::UndoMarkers() {
    for (const auto& jump : m_parameters.m_markerJumps) {
        // A frame is recorded only after the control was found, so the control needs no test of
        // its own here.
        if (jump.frameBefore) {
            jump.control->SetFrame(*jump.frameBefore);
        }
    }
}

// ---- Playing

void FxControlsAnimation::PlayInner(const AnimationRequest& request) {
    CallAndWait(Rule::Timeline, [&] {
        SkipToNewestPercentage();  // in their own frames they would pause the play
        // Tested after the skip above, because that can send a pause message, and a listener may
        // finish the animation on hearing it. The play state would then be gone.
        if (m_state != State::Begun && m_state != State::Home) {
            return;
        }
        // At 0.3, a request from the current percentage to 1 becomes 0.3 to 1.
        const AnimationRequest play = request.StartedAt(m_playState->GetPercentage());
        m_playState->PlayRange(m_parameters.m_duration, play.start, play.end, play.speed, play.mode,
                               Interpolate::GetFunction(play.function), play.delay);
        // Only a play that runs once to an end changes the heading; one that stops at 0.5 or
        // repeats keeps it. From Home, any play that does not go once to 0 has to set off for 1.
        const bool isOnce = play.mode == AnimationPlayMode::Once;
        if (isOnce && play.end <= 0) {
            HeadFor(0);
        } else if ((isOnce && play.end >= 1) || m_state == State::Home) {
            HeadFor(1);
        }
        // OnEnd took the nodes away on coming Home. If there are still none, for example because
        // the play goes to 0 or all scenes are elsewhere, the start is not reported and the state
        // remains Home.
        if (m_state == State::Home && m_nodes.empty()) {
            m_heading = 0;  // nothing has set off
            m_playState->SetPercentage(0);
            return;
        }
        // Changed before the message, so that a listener that pauses or stops the animation gets
        // through Request.
        m_state = State::Begun;
        SourceHelperPlayStart(ReportStart(play));
    });
}

void FxControlsAnimation::Pause() {
    Request([this] {
        // The message goes out only if the play state says that the pause took effect, so pausing
        // twice need not report twice.
        if (m_playState->Pause()) {
            SourceHelperPlayStop(ReportPlayState(FxAnimationAction::Pause));
        }
    });
}

void FxControlsAnimation::Proceed() {
    Request([this] {
        SkipToNewestPercentage();  // as for a play
        if (m_playState->Proceed()) {
            SourceHelperPlayStart(ReportPlayState(FxAnimationAction::Proceed));
        }
    });
}

void FxControlsAnimation::OnLooped() {
    Request([this] { SourceHelperPingPongLooped(ReportPlayState(FxAnimationAction::None)); });
}

FxAnimationPlaybackInfo FxControlsAnimation::ReportPlayState(FxAnimationAction::Enum action) {
    return Report(action, m_playState->GetPlaybackSpeed(), m_playState->GetPlaybackMode());
}

// ---- Finishing

void FxControlsAnimation::Stop() {
    // The controls stay in the places they have been given, wherever the glide was.
    Request([this] { Finish(State::Stopped, FxAnimationAction::Stop); });
}

void FxControlsAnimation::Reset() {
    Request([this] {
        // The scenes go back while the parameters still name them; Finish clears these along with
        // the nodes, and so comes last.
        UndoReparentControls();
        for (const auto& node : m_nodes) {
            node->HeadFor(0);  // the animation before decides now
        }
        m_playState->SetPercentage(0);  // and goes on
        Finish(State::Reset, FxAnimationAction::Reset);
    });
}

void FxControlsAnimation::OnEnd() {
    Request([this] {
        const RealFloat place = m_playState->GetPercentage();
        if (m_playState->IsPlaying()) {
            return;  // somebody was quick to play it on
        }
        // Three outcomes: at 1 the animation is over, at 0 it goes Home, and in between, say at
        // 0.5, it stays Begun and only reports the stop, so it can be played on.
        if (place >= 1) {
            Finish(State::Stopped, FxAnimationAction::Stop);
            return;
        }
        if (place <= 0) {
            // The play state and the parameters are kept, unlike in Finish, as a later play needs
            // them to set off again.
            m_state = State::Home;
            m_heading = 0;  // even if a newer one has decided
            RemoveFromTree();
        }
        SourceHelperPlayStop(ReportPlayState(FxAnimationAction::Stop));
    });
}

void FxControlsAnimation::Finish(State state, FxAnimationAction::Enum action) {
    m_playState->Pause();
    // Put together before Clear, which drops the play state that the report reads.
    const FxAnimationPlaybackInfo end = ReportPlayState(action);
    // Changed before anything else is told, so that a listener's Pause, Stop or Reset is ignored
    // from here on.
    m_state = state;
    RemoveFromTree();
    Clear();
    SourceHelperPlayStop(end);  // whoever hears it finds the controls where they stay
    IFxAnimation::End();
}

// Cleans up as Finish does, but reports no stop. It may follow a finish, since emptied nodes and a
// missing play state are both allowed for.
void FxControlsAnimation::End() {
    m_state = State::Stopped;
    RemoveFromTree();
    Clear();
    IFxAnimation::End();
}

void FxControlsAnimation::RemoveFromTree() {
    // The list is emptied before the first node leaves, so whatever is called back meanwhile finds
    // no nodes, and a second call does nothing.
    for (const auto& node : std::exchange(m_nodes, {})) {
        node->RemoveFromTree();
    }
}

void FxControlsAnimation::Clear() {
    // Stops what would still call this object: operations under its key, the host's signal and,
    // further down, the play state's signals. The local reference keeps the play state alive until
    // it is disconnected.
    FxHost::Instance().CancelOperations(this);
    FxHost::Instance().m_onPictureExpected.disconnect(this, &FxControlsAnimation::SkipToNewestPercentage);
    m_parameters.Clear();
    m_pendingPercentages.clear();
    if (const Ref<AnimationPlayState> playState = std::exchange(m_playState, nullptr)) {
        playState->OnIteration.disconnect(this, &FxControlsAnimation::OnLooped);
        playState->OnCompletion.disconnect(this, &FxControlsAnimation::OnEnd);
    }
}

// ---- Where it stands

void FxControlsAnimation::SetPlaybackPercentage(RealFloat percentage) {
    CallAndWait(Rule::Timeline, [&] {
        // Queued in either case, so that skipping at once also settles what was still waiting from
        // before.
        m_pendingPercentages.push_back(percentage);
        if (GoesFrameByFrame()) {
            AskForNextFrame();
        } else {
            SkipToNewestPercentage();
        }
    });
}

void FxControlsAnimation::SkipToNewestPercentage() {
    // With 0.2, 0.3 and 0.4 waiting, only 0.4 is shown. The queue is emptied first, because
    // setting the percentage can reach listeners that come back here, and they must not apply it
    // again.
    if (const List<RealFloat> pending = std::exchange(m_pendingPercentages, {}); !pending.empty()) {
        SetPlaybackPercentage_Inner(pending.back());
    }
}

bool FxControlsAnimation::GoesFrameByFrame() const {
    return m_frameBase && !FxHost::Instance().IsLowFps();
}

void FxControlsAnimation::AskForNextFrame() {
    // The earlier operation goes before the new one is posted, so several percentages in one frame
    // do not each bring a turn of their own. The reference in the work keeps the animation alive
    // until then.
    FxHost::Instance().GetRenderDispatcher()->CancelOperationsByKey(this);
    PostLater(Rule::RenderDispatcher, [self = Ref(this)] { self->ApplyPendingPercentage(); }, this);
}

// The oldest; but a host that has fallen behind goes straight to the newest.
void FxControlsAnimation::ApplyPendingPercentage() {
    // A play, a picture or a finish may have emptied the queue since this was posted.
    if (m_pendingPercentages.empty()) {
        return;
    }
    // With 0.1, 0.2 and 0.3 waiting, frame by frame takes 0.1 and leaves two; otherwise all three
    // are taken and 0.3 is shown.
    const size_t taken = GoesFrameByFrame() ? 1 : m_pendingPercentages.size();
    const RealFloat percentage = m_pendingPercentages[taken - 1];
    m_pendingPercentages.erase(0, taken);
    SetPlaybackPercentage_Inner(percentage);
    // Looked at only now, as listeners to the pause may have added percentages or cleared them.
    if (!m_pendingPercentages.empty()) {
        AskForNextFrame();
    }
}

void FxControlsAnimation::SetPlaybackPercentage_Inner(RealFloat percentage) {
    Pause();  // whoever hears of it may finish the animation
    if (m_state == State::Begun) {
        m_playState->SetPercentage(percentage);
    }
}

RealFloat FxControlsAnimation::GetPlaybackPercentage() {
    return CallAndWait(Rule::Timeline, [this]() -> RealFloat {
        // At Home and after a finish the answer is 0, and the play state, which may be gone, is
        // not touched.
        if (m_state != State::Begun) {
            return 0;
        }
        // The newest percentage that was asked for counts, even if the picture has yet to get
        // there, so a caller reads back what it has just set.
        return m_pendingPercentages.empty() ? m_playState->GetPercentage() : m_pendingPercentages.back();
    });
}

RealFloat FxControlsAnimation::GetDuration() const {
    // Back to 0 after a finish, when the parameters have been cleared.
    return CallAndWait(Rule::Timeline, [this] { return m_parameters.m_duration; });
}

}
