#pragma once

#include "controls/marquee/MarqueeController.h"
#include "scene/timeline/Timeline.h"
#include "text/Text.h"

namespace morvik::fx::controls {

// The marquee of a label. A text that is at least as wide as the box it was designed with scrolls through that box, and
// a narrower one stands in its middle. Under the host lock; until SetUp it does nothing.
class FxTextLabel::MarqueeParam final : public Referenced, public tilano::ITraceable {
public:
    explicit MarqueeParam(const ControlAttributes& attributes) : m_settings(attributes) {}

    // Takes the node's width and place as the box, lifts the limit on its width, and moves it into a timeline that
    // clips it.
    void SetUp(const Ref<tilano::Text>& text);

    // What stands among the text's siblings in its place.
    Ref<tilano::Node> GetPlacedNode() const;

    // After each layout.
    void Measure();
    // Puts a text that does not scroll where it belongs.
    void PlaceRestingText();

    // Once a frame: starts to scroll when that is due.
    void Process();
    void PauseMarquee();
    void ResumeMarquee();
    // Puts the text home, where it stays until it has been measured again.
    void EndMarquee();

    void Emit(tilano::MemoryTracer* tracer) override;

private:
    enum class State { Idle, Running, Paused };

    void CreateMarqueeTimeline();
    bool IsTooWide() const { return m_textWidth > 0 && m_textWidth >= m_boxWidth; }
    void BeginMarquee();
    void Run();
    void Halt(State state);

    const MarqueeSettings m_settings;
    Ref<tilano::Text> m_text;
    Ref<tilano::Timeline> m_timeline;  // null when it could not be made
    Vector3 m_home;
    RealFloat m_boxWidth = 0;
    RealFloat m_textWidth = 0;  // 0 until it is measured

    State m_state = State::Idle;
    Ref<MarqueeController> m_controller;  // null exactly when idle
};

}
