#pragma once

#include "core/callables/function.h"
#include "graphics/DeviceModes.h"
#include "scene/Camera.h"
#include "scene/Interpolate.h"
#include "scene/Marker.h"
#include "scene/PlaybackMode.h"
#include "scene/TransformNode.h"
#include "scene/lights/Light.h"
#include "scene/timeline/TimelineController.h"

namespace morvik::tilano {

class Framebuffer;
class Texture;
class TimelineDeformer;

// Whether the draws under a timeline are tested against the depth buffer. Stored in files.
struct DepthTestMode {
    enum Enum : int32_t { Inherit = -1, Off = 0, On = 1 };
};

// A node with a clock, which it hands to its children along with its transform, opacity, masks, effects, camera and
// lights. Every scene is one. A nested timeline either follows its parent's frame or runs free.
class Timeline : public TransformNode {
    MORVIK_NODE(Timeline, TransformNode)

public:
    // The frame before the first update.
    static constexpr RealFloat kNotStarted = -1;

    Timeline();
    ~Timeline() override;

    RealProperty TimelineInFrame{kUnset};   // the first frame of its own range
    RealProperty TimelineDuration{kUnset};  // the length of that range, in frames
    RealProperty PlaybackSpeed{1};          // negative plays backwards
    ExtendedProperty<tilano::PlaybackMode::Enum> PlaybackMode{tilano::PlaybackMode::Loop};
    RealProperty FramesPerSecond{30};
    ExtendedProperty<tilano::PlaybackState::Enum> PlaybackState{tilano::PlaybackState::Playing};
    PrimitiveProperty<bool> Synchronous{true};  // follows its parent's frame
    SizeTProperty<int> Dimensions;              // as designed, in pixels
    MarkerListProperty Markers;
    ExtendedProperty<DepthTestMode::Enum> DepthTest{DepthTestMode::Inherit};
    PrimitiveProperty<bool> DepthSort{false};
    ExtendedProperty<int> DepthSortLevel{0};  // how many timelines deep the sorting reaches
    BaseAnimatedProperty<bool> Frozen{false};
    PrimitiveProperty<bool> Deformable{false};  // takes effect in a loaded or cloned timeline; see TimelineDeformer

    Ref<Node> CloneRecursive() const override;
    Vector3 GetBaseSize() const override;
    void SetLayoutSizeOffsetOverride(const Vector3& offset) override;

    // ---- The clock

    // Eases the frames from `start` to `start + length`, which may lie before it.
    struct TimeMap {
        Interpolate::Function function = Interpolate::NoEasing;
        RealFloat start = 0;
        RealFloat length = 0;

        bool operator==(const TimeMap&) const = default;
    };

    virtual void Play();
    virtual void Stop();
    bool IsPlaying() const { return PlaybackState.Value() == tilano::PlaybackState::Playing; }
    // Stops at frame 0, and so do all below it.
    void Reset() override;

    // The frame that the children see: the one that was set, put through the time map.
    virtual RealFloat GetFrame() const { return m_mappedFrame; }
    virtual void SetFrame(RealFloat frame);
    // How often the frame was set, also by the clock as a new round begins. Where time merely goes on, it stays the
    // same.
    uint32_t GetLeaps() const { return m_leaps; }
    // The clock stands still for that many frames before it goes on.
    virtual void SetFrameDelay(RealFloat frames) { m_frameDelay = frames; }

    virtual void SetTimeMapFunction(Interpolate::Function function, RealFloat start, RealFloat length);
    virtual Interpolate::Function GetTimeMapFunction() const { return m_timeMap.function; }

    // All that it goes on from: put back, it does so as if nothing had been played in between.
    struct Progress {
        RealFloat frame = 0;  // before the time map eases it
        RealFloat frameDelay = 0;
        RealFloat speed = 0;
        TimeMap timeMap;
    };
    Progress GetProgress() const { return {m_rawFrame, m_frameDelay, PlaybackSpeed.Value(), m_timeMap}; }
    void SetProgress(const Progress& progress);

    // Null brings back the PlaybackMode.
    void SetCustomController(const Ref<TimelineController>& controller) { m_controller = controller; }
    const Ref<TimelineController>& GetCustomController() const { return m_controller; }
    // Stops, loops or turns round when `frame` has reached an end of the range, and tells whether it had.
    bool UpdateTimeline(tilano::PlaybackMode::Enum mode, RealFloat dt, RealFloat start, RealFloat end, RealFloat frame);

    // ---- Updating

    using TransformNode::InDuration;
    using TransformNode::Update;
    // A free-running timeline lives on outside its frames.
    bool InDuration(RealFloat frame) const override;
    // For a nested timeline. Running free, it plays from 0 to its Duration.
    void Update(GraphicsDevice& device, RealFloat dt, RealFloat time, bool synchronous) override;
    // For the root of a scene, which plays its own range.
    virtual void UpdateSynchronous(GraphicsDevice& device, RealFloat dt);

    // Until its next update it passes for being where the other was last shown.
    void StandInPlaceOf(const Timeline& other);
    // Whose place its children have: its own, or that of the animation node which carries them to it.
    const Timeline& GetCarrier() const;

    // The children of a timeline that is hidden, transparent, still or frozen are skipped, unless it is forced. While
    // it is shown, a glide goes on all the same.
    void SetStill(bool still) { m_still = still; }
    bool IsChildrenUpdateSkipped() const { return m_childrenUpdateSkipped; }
    // Sets that mark in every timeline below this one.
    void IterateChildrenUpdateSkipped(bool skipped);

    // Each forces one update: of this timeline, of all above it, of all below it.
    void ForceUpdate() { m_forceUpdate = true; }
    void ForceParentUpdate();
    void ForceChildrenUpdate();
    bool IsNeedForceUpdate() const;

    // ---- Children. While they are being updated or set up, a change is false, and waits for their next update.

    bool Attach(Node* node) override;
    bool AttachBefore(Node* existing, Node* node) override;
    bool AttachAfter(Node* existing, Node* node) override;
    bool Detach(Node* node) override;
    bool DetachAll() override;
    bool SendChildToFront(const Ref<Node>& child) override;
    bool SendChildToBack(const Ref<Node>& child) override;

    // Every change works out the order of updates anew. Between these two that is put off to the end.
    void BeginNodeUpdate() { m_inNodeUpdate = true; }
    void EndNodeUpdate();
    // Needs calling only after a child's Layer or LayerParent has changed.
    virtual void BuildUpdateTree();

    // ---- Drawing

    void DrawSetup(GraphicsDevice& device) override;
    // Put in force what the children are drawn with (camera, depth test, masks, highlight, lights and effects), and
    // take it back.
    void PreDrawChildren(GraphicsDevice& device);
    void PostDrawChildren(GraphicsDevice& device);
    // Its own camera or the nearest parent's; failing that, the one they were last drawn through. May be null.
    Ref<Camera> GetRenderCamera() const;

    // The size of a picture of it, before that is scaled: the actual size, also of a mirrored timeline.
    Vector3 GetPictureSize() const;

    // ---- Freezing: showing a picture of the children, taken once, in their place
    //
    // It is taken again for a new layout size or device, and when the timeline has grown far beyond it.

    // `scale` is that of the picture to the timeline's actual size.
    void Freeze(RealFloat scale);
    // Does not undo the property Frozen.
    void Thaw();
    // Takes the picture again.
    void PulseFreeze();
    bool IsFrozen() const { return m_frozenByRequest || Frozen.Value(); }
    bool IsFreezeFrameTaken() const { return m_freezeFrameTaken; }
    // While it is partly transparent, the picture is shown too, and taken anew in every frame. So its children fade as
    // one, where each would show what lies behind it.
    void SetFadesAsOne(bool fadesAsOne) { m_fadesAsOne = fadesAsOne; }
    bool IsFadingAsOne() const { return m_fadesAsOne && !IsFrozen() && IsTransparent() && GetOpacity() > 0; }
    const Ref<Framebuffer>& GetStaticFramebuffer() const { return m_freezeFramebuffer; }
    // By how much the picture has moved away from where the last update has left the children.
    Matrix4 GetFreezeFrameShift() const;
    virtual void ReleaseFreezeResources();
    // For the device; only a back end's subclass can take the picture.
    virtual void RenderToFreezeFrame(GraphicsDevice& /*device*/) {}

    // The timelines whose picture the device is to take.
    static const List<Ref<Timeline>>& GetPendingFrozenTimelines();
    // For the device. Those for which `render` answers false stay in the list. The others are done, which ends the
    // wait.
    static void ProcessPendingFrozenTimelines(const function<bool(Timeline&)>& render);
    static void ClearPendingFrozenTimelines();
    static void FlagForPendingFreeze();
    // Any thread. False when the time ran out.
    static bool WaitForFrozenTimelineProcessing(uint32_t milliseconds);

    // ---- Snapshots

    using SnapshotCallback = function<void(Ref<Texture>)>;

    struct SnapshotRequestInfo {
        Ref<Timeline> timeline;
        SnapshotCallback callback;  // gets null when no picture could be taken
        RectangleI rectangle;       // all zero for the whole timeline
        RealFloat scale = 1;
        ReadPixelsMode mode = ReadPixelsMode::TopDown;
    };

    static void AddPendingSnapshotTimeline(const Ref<Timeline>& timeline, const SnapshotCallback& callback,
                                           const RectangleI& rectangle, RealFloat scale, ReadPixelsMode mode);
    // These drop requests unanswered: the timeline's oldest, or all.
    static void RemovePendingSnapshotTimeline(const Ref<Timeline>& timeline);
    static void ClearPendingSnapshotTimelines();
    static const List<SnapshotRequestInfo>& GetPendingSnapshotTimelines();
    // For the device: answers every request with what `render` makes of it. What a callback asks for stays pending.
    static void ProcessPendingSnapshots(const function<Ref<Texture>(const SnapshotRequestInfo&)>& render);
    // For the device, which has scaled the framebuffer and the request's rectangle. `picture` stays null on failure.
    virtual void RenderToSnapshot(GraphicsDevice& /*device*/, Framebuffer& /*target*/, Ref<Texture>& /*picture*/,
                                  const SnapshotRequestInfo& /*request*/) {}

    // ---- Files

    // A child that does not load is left out.
    bool Load(Deserializer& in) override;
    bool Reload() override;
    // Reads the current element into a timeline that is in use, and leaves it where it stands. The children are added
    // to those it has; in the place of a link node comes the one of `existing` that has the link's Guid.
    bool Reload(Deserializer& in, Node* parent, const List<Ref<Timeline>>& existing);
    // CopyTransform from a link node, whose masks and effects replace those that an earlier link gave.
    void StandInFor(const TransformNode& link);

    void Emit(MemoryTracer* tracer) override;

protected:
    // A child in the order of updates. It comes after its layer parent, whose transform it takes on: the last entry
    // before it that is less deep.
    struct UpdateEntry {
        Ref<Node> node;
        uint32_t depth;  // 0 without a layer parent
    };

    void CopyFrom(const Timeline& other);

    virtual void ProcessPlaybackMode(RealFloat dt, RealFloat start, RealFloat end);
    virtual void UpdateChildren(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous);
    virtual void UpdateTree(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous);

    // Its camera, for its children.
    void PushView(GraphicsDevice& device) const;
    void PopView(GraphicsDevice& device) const;
    virtual void PolicyDraw(GraphicsDevice& device);
    virtual void PushLights(GraphicsDevice& device);
    virtual void PopLights(GraphicsDevice& device);
    // Its own lights and those of all timelines around it.
    void PushLightsAround(GraphicsDevice& device);
    void PopLightsAround(GraphicsDevice& device);
    virtual void PushEffects(GraphicsDevice& device);
    virtual void PopEffects(GraphicsDevice& device);

    // Draws the children as if their carrier had that opacity, and returns what it had.
    RealFloat FadeChildren(RealFloat opacity);

    // For the back end, when the freeze framebuffer holds the picture.
    void SetFreezeFrameTaken() { m_freezeFrameTaken = true; }

private:
    enum class AttachDetachType { Attach, AttachAfter, AttachBefore, Detach, DetachAll, SendToFront, SendToBack };

    struct AttachDetachInfo {
        AttachDetachType type;
        Ref<Node> node;
        Ref<Node> existing;

        bool Attaches() const { return type != AttachDetachType::Detach && type != AttachDetachType::DetachAll; }
    };

    void RegisterProperties();

    void RunClock(RealFloat dt, RealFloat start, RealFloat end);
    void MoveTo(RealFloat frame);
    void UpdateProperties(RealFloat dt, RealFloat time);

    bool IsWalkingChildren() const { return m_updatingChildren || m_settingUpDraws; }
    bool ChangeChildren(const AttachDetachInfo& change);
    void Defer(const AttachDetachInfo& change);
    bool ApplyChange(const AttachDetachInfo& change);
    void ApplyPendingChanges();
    void OrderByLayers();
    void MoveCameraToStart();

    void UpdateFreezing(const GraphicsDevice& device);
    bool IsFreezeFrameOutdated() const;
    bool CanTakeFreezeFrame() const;
    void PrepareFreeze();
    void RecycleFreezeFramebuffer();

    bool LoadChildren(Deserializer& in, const function<void(const Ref<Node>&)>& take);
    bool ReloadInPlace(Deserializer& in);
    bool DeformableLoad();

    // The clock
    RealFloat m_rawFrame = kNotStarted;
    RealFloat m_mappedFrame = kNotStarted;
    RealFloat m_frameDelay = 0;
    uint32_t m_leaps = 0;
    TimeMap m_timeMap;
    Ref<TimelineController> m_controller;

    // What BuildUpdateTree has worked out
    List<UpdateEntry> m_updateEntries;
    Ref<Camera> m_camera;
    List<Ref<Light>> m_lights;

    // Changes of the children
    bool m_inNodeUpdate = false;
    bool m_updatingChildren = false;
    bool m_settingUpDraws = false;
    bool m_rebuildPending = false;
    List<AttachDetachInfo> m_pendingAttachDetach;

    // What StandInFor has added
    List<Ref<Mask>> m_linkMasks;
    List<Ref<Effect>> m_linkEffects;

    // Skipping the children
    bool m_still = false;
    bool m_forceUpdate = false;
    bool m_childrenUpdateSkipped = false;
    bool m_wasVisible = true;     // at the last update
    RealFloat m_lastOpacity = 1;  // likewise

    // Drawing, on and off screen
    Matrix4 m_childrenMatrix;  // this timeline's world matrix when the children were last updated
    Ref<Camera> m_drawTimeCamera;
    bool m_frozenByRequest = false;
    bool m_fadesAsOne = false;
    bool m_freezeFrameTaken = false;
    RealFloat m_freezeScale = 1;
    Ref<Framebuffer> m_freezeFramebuffer;
    int m_pendingSnapshots = 0;
    Ref<TimelineDeformer> m_deformer;
};

}
