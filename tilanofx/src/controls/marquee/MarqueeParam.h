#pragma once

#include "controls/marquee/MarqueeController.h"
#include "scene/timeline/Timeline.h"
#include "text/Text.h"

namespace morvik::fx::controls {

// The marquee of a label. A text that is at least as wide as its box scrolls through that, and a narrower one stands in
// its middle. The box is a timeline, which has the label's place and clips the text. Under the host lock; until SetUp
// it does nothing.
class FxTextLabel::MarqueeParam final : public Referenced, public tilano::ITraceable {
public:
    explicit MarqueeParam(const ControlAttributes& attributes) : m_settings(attributes) {}

    // Lifts the limit on the node's width, and puts a box of that width in its place and the node into it.
    void SetUp(const Ref<tilano::Text>& text);

    // Null when the text stands in none.
    Ref<tilano::Node> GetBox() const;

    // After each layout.
    void Measure();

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
    void HandPlaceToBox();
    RealFloat GetBoxLeft() const { return m_placeX - m_shareOnTheLeft * m_boxWidth; }
    RealFloat GetBoxRight() const { return GetBoxLeft() + m_boxWidth; }
    // Where the text begins at the edge of the box.
    RealFloat GetHomeX() const;
    bool IsTooWide() const { return m_textWidth > 0 && m_textWidth >= m_boxWidth; }
    void BeginMarquee();
    void Run();
    void Halt(State state);

    const MarqueeSettings m_settings;
    Ref<tilano::Text> m_text;
    Ref<tilano::Timeline> m_timeline;  // null when it could not be made
    RealFloat m_placeX = 0;            // of the text; 0 in a box
    RealFloat m_shareOnTheLeft = 0;    // of that place, by the text's alignment
    RealFloat m_designedWidth = 0;     // of the box
    RealFloat m_boxWidth = 0;          // with what layout has added
    RealFloat m_textWidth = 0;         // 0 until it is measured

    State m_state = State::Idle;
    Ref<MarqueeController> m_controller;  // null exactly when idle
};

}
