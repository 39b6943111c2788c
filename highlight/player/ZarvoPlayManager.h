#pragma once

#include "highlight/generator/FramesToMsConverter.h"
#include "highlight/player/ControlCache.h"
#include "highlight/script/Script.h"
#include "highlight/session/ZarvoContext.h"
#include "media/IMediaEncoder.h"
#include "view/FxView.h"

namespace morvik::zarvo {

// Turns a script's content events into controls on screen. It takes segments and transitions from the theme root,
// shows them in the root scene's container, and has the media of those to come loaded in the background.
// On the render thread, after the frame's update.
class ZarvoPlayManager {
public:
    using Container = fx::controls::FxSceneContainer;

    explicit ZarvoPlayManager(std::shared_ptr<ZarvoContext> context) : m_context(std::move(context)) {}

    // The script has a theme root. The view tells how large the photos need be.
    void SetScript(std::shared_ptr<Script> script, const Ref<Container>& rootContainer, const Ref<fx::FxView>& view);
    void setFrameToMsConverter(const FramesToMsConverter& converter) { m_converter = converter; }
    // Lets go of all that SetScript gave it.
    void Clear();

    // Gets the sound of the media that are loaded from now on. Null except in an export.
    void BindToEncoder(const Ref<tilano::IMediaEncoder>& encoder) { m_encoder = encoder; }
    const Ref<tilano::IMediaEncoder>& GetEncoder() const { return m_encoder; }

    // These two put the controls of one of the script's events in the place of whatever is shown, at that frame
    // of the film. They return the segments, whose slots the caller finishes. One is null when the theme lacks it,
    // or the transition around it.
    Ref<ZarvoSegment> LoadSegment(const ContentEvent& event, RealFloat frame);
    Ref<ZarvoSegment> LoadTransition(const ContentEvent& event, RealFloat frame, Ref<ZarvoSegment>& fromSegment);

    // After the view's surface has grown.
    void SharpenPhotos();

    // Has the controls that are shown play on from where they are at that frame of the film.
    void SetOffsets(RealFloat frame);
    // Has their clocks, and the film's, run in the next frame even where a container hides them.
    void KeepClocksRunning();

    // Shows nothing any more, and forgets what it has prepared.
    void InvalidateControls();

    // What is shown, for traces.
    String DescribeShownControls() const;

private:
    static constexpr int32_t kNoEvent = -1;

    // A control on screen, and the time at which it started.
    struct ShownControl {
        Ref<ZarvoBase> control;
        uint32_t startTimeMs = 0;
    };

    int32_t FindEventIndex(const ContentEvent& event) const;
    void TraceTransitionAfterTransition(const ContentEvent& event) const;
    void MoveTo(const ContentEvent& event, RealFloat frame);
    void Show(const Ref<ZarvoBase>& control, const Ref<Container>& container, uint32_t startTimeMs);
    void StartShownControls(RealFloat frame);

    // All three are false when a control and its backup are both in use.
    bool PreloadForEvent(int32_t index);
    bool PreloadSegment(const ScriptSegment& segment, int32_t eventIndex);
    bool PreloadTransition(const ContentEvent& event, int32_t eventIndex);
    void PreloadAhead();
    void PreloadMediaForSegment(ZarvoSegment& control, const ScriptSegment& segment);

    const std::shared_ptr<ZarvoContext> m_context;
    std::shared_ptr<Script> m_script;
    Ref<Container> m_rootContainer;
    Ref<fx::FxView> m_view;
    FramesToMsConverter m_converter{0};
    Ref<tilano::IMediaEncoder> m_encoder;

    ControlCache m_controls;
    std::vector<ShownControl> m_shown;
    int32_t m_cursor = kNoEvent;  // the event that is shown
    RealFloat m_frame = 0;        // the film's, when it came
};

}
