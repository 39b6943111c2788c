/*
 * Clips a text to a box and scrolls it there when it does not fit. SetUp must come first: it puts
 * a timeline in the text's place among its siblings and the text inside that. Measure then records
 * the widths after each layout, and Process starts a controller on the text's position once the
 * text proves too wide. A change of either width ends the scrolling, and a later Process plans it
 * anew.
 */
#include "controls/marquee/MarqueeParam.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "core/registry/ClassFactory.h"
#include "scene/Dirty.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

// How much of a text, and of its box, lies left of its place.
RealFloat ShareOnTheLeft(int horzAlignment) {
    switch (horzAlignment) {
        case TextHorzAlignment::Center:
            return 0.5f;
        case TextHorzAlignment::Right:
            return 1;
        default:
            return 0;
    }
}

// It clips to the left and to the right only.
Ref<Mask> CreateBoxMask(RealFloat left, RealFloat right) {
    // Beyond any screen, yet near enough for a rasteriser to clip the corners precisely.
    constexpr RealFloat kReach = 32768;

    const Vector3 topLeft{left, kReach, 0};
    const Vector3 topRight{right, kReach, 0};
    const Vector3 bottomLeft{left, -kReach, 0};
    const Vector3 bottomRight{right, -kReach, 0};

    const auto mask = MakeRef<Mask>();
    mask->Mode = MaskMode::Add;
    mask->Type = MaskType::Triangles;
    // Two triangles that share the diagonal from top left to bottom right, set at frame 0.
    mask->AddKeyframe(0, {topLeft, bottomLeft, bottomRight, bottomRight, topRight, topLeft});
    return mask;
}

// With its animations.
template <class T>
void HandOver(BaseAnimatedProperty<T>& from, BaseAnimatedProperty<T>& to, const T& rest) {
    // The copy must come first, since the constant then replaces what the source held.
    to.Clone(from);
    from.SetConstant(rest);
}

}

// ---- The box

void FxTextLabel::MarqueeParam::SetUp(const Ref<Text>& text) {
    m_text = text;
    // Width and alignment are read before the lines below overwrite them, and the mask's edges are
    // computed from both. A centred text 200 wide has a share of 0.5, so its box reaches from -100
    // to 100 around its place.
    m_designedWidth = text->Size.Value().width;
    m_boxWidth = m_designedWidth;
    m_shareOnTheLeft = ShareOnTheLeft(text->HorzAlignment.Value());
    text->HorzAlignment = TextHorzAlignment::Left;
    text->Size.SetConstant({0, text->Size.Value().height});  // asks for a layout
    CreateMarqueeTimeline();
    // Read last, because the box may have taken over the position. Until here m_placeX is 0, which
    // gives the mask edges relative to the box. Without a box this is the text's own place.
    m_placeX = text->Position.GetX();
}

void FxTextLabel::MarqueeParam::CreateMarqueeTimeline() {
    m_timeline = ClassFactory::Instance().Create<Timeline>(Timeline::s_ClassNameHash);
    if (!m_timeline) {
        Debug::Trace(TraceLevel::Error, "Marquee timeline create failed.\n");
        return;
    }
    Node* parent = m_text->GetParent();
    if (!parent) {
        Debug::Trace(TraceLevel::Error, "Text's parent timeline null.\n");
        return;
    }

    m_timeline->Name = u"TextComposition";
    m_timeline->AddMask(CreateBoxMask(GetBoxLeft(), GetBoxRight()));
    HandPlaceToBox();

    // The box goes in before the text comes out, so that it takes the text's position in the
    // parent's order. m_text keeps the text alive while it has no parent.
    parent->AttachBefore(m_text, m_timeline);
    parent->Detach(m_text);
    m_timeline->Attach(m_text);
}

// Whatever moves the text, or moves with it, does so with the box.
void FxTextLabel::MarqueeParam::HandPlaceToBox() {
    Timeline& box = *m_timeline;
    Text& text = *m_text;
    HandOver(text.Position, box.Position, {});
    HandOver(text.Rotation, box.Rotation, {});
    HandOver(text.Scale, box.Scale, {1, 1, 1});
    HandOver(text.PivotPosition, box.PivotPosition, {});

    box.Layer = text.Layer.Value();
    box.LayerParent = text.LayerParent.Value();
    text.Layer = Node::kUnset;
    text.LayerParent = Node::kUnset;

    // It lives as long as the text, by the parent's clock.
    const bool livesForEver = text.Duration.Value() == Node::kUnset;
    box.InFrame = livesForEver ? 0 : text.InFrame.Value();
    box.Duration = text.Duration.Value();
    // The inner clock starts at the same frame as the box. A text that enters at frame 30 gets a
    // box that enters at 30 and counts from 30 inside, so the text's own InFrame need not change.
    box.TimelineInFrame = box.InFrame.Value();
    box.TimelineDuration = text.Duration.Value();

    // Whenever the box grows, the text is laid out again, and then measured.
    box.LayoutAlignment = text.LayoutAlignment.Value();
    text.LayoutAlignment = Alignment{.y = Alignment::Stretch};
}

Ref<Node> FxTextLabel::MarqueeParam::GetBox() const {
    // The parent is compared because a timeline may exist without holding the text, as when the
    // text had no parent to put it into.
    return m_text && m_text->GetParent() == m_timeline ? m_timeline : nullptr;
}

void FxTextLabel::MarqueeParam::Measure() {
    RealFloat boxWidth = m_designedWidth;
    if (m_timeline) {
        const RealFloat height = m_text->GetLayoutSize().height;
        m_timeline->Dimensions = SizeI{SaturatingCast<int>(m_designedWidth), SaturatingCast<int>(height)};
        // The scale multiplies the designed width and not the last result, so growth does not pile
        // up over layouts: 200 at a scale of 1.5 is 300 each time.
        boxWidth *= m_timeline->CalculateLayoutScale().x;
    }
    const RealFloat textWidth = m_text->GetRenderRect().Width();
    // A layout that changes neither width leaves a running marquee undisturbed.
    if (boxWidth != m_boxWidth || textWidth != m_textWidth) {
        EndMarquee();  // its passes were planned for another text or box
        // Stored only after EndMarquee, which sets the text width to 0.
        m_boxWidth = boxWidth;
        m_textWidth = textWidth;
    }
    if (m_state == State::Idle && m_textWidth > 0) {
        // Only an idle text is placed here, since otherwise the controller drives its position. In
        // a box from 0 to 200, a text 120 wide is put at 40.
        m_text->Position.SetX(IsTooWide() ? GetHomeX() : GetBoxLeft() + (m_boxWidth - m_textWidth) / 2);
    }
}

RealFloat FxTextLabel::MarqueeParam::GetHomeX() const {
    return m_text->IsRightToLeft() ? GetBoxRight() - m_text->GetLayoutSize().width : GetBoxLeft();
}

// ---- Scrolling

void FxTextLabel::MarqueeParam::Process() {
    // After its last pass a marquee still counts as running, so it does not start over until a
    // changed width has made it idle.
    if (m_state == State::Idle && IsTooWide()) {
        BeginMarquee();
    }
}

void FxTextLabel::MarqueeParam::BeginMarquee() {
    // The controller keeps its own copy of these edges and widths, which is why Measure must end
    // the marquee when they change.
    const MarqueeController::Track track{GetBoxLeft(), GetBoxRight(), m_textWidth, GetHomeX(), m_text->IsRightToLeft()};
    m_controller = MakeRef<MarqueeController>(m_settings, track, m_text->Position.Value());
    Run();
}

void FxTextLabel::MarqueeParam::PauseMarquee() {
    if (m_state == State::Running) {
        Halt(State::Paused);
    }
}

void FxTextLabel::MarqueeParam::ResumeMarquee() {
    if (m_state == State::Paused) {
        // The same controller goes back on, with its pass and its count of repeats, where
        // BeginMarquee would plan from the start.
        Run();
    }
}

void FxTextLabel::MarqueeParam::EndMarquee() {
    // With a width of 0 IsTooWide is false, so Process cannot start again before the next Measure.
    m_textWidth = 0;
    if (m_state != State::Idle) {
        Halt(State::Idle);
        m_controller = nullptr;
        // Set after the controller is off the position, which it would otherwise go on driving.
        m_text->Position.SetX(GetHomeX());
    }
}

void FxTextLabel::MarqueeParam::Run() {
    m_state = State::Running;
    m_text->Position.AddController(m_controller);
    Dirty::SetDirty();
}

// Leaves m_controller in place, as a pause needs it again; EndMarquee drops it afterwards.
void FxTextLabel::MarqueeParam::Halt(State state) {
    m_state = state;
    m_text->Position.RemoveController(m_controller);
}

void FxTextLabel::MarqueeParam::Emit(MemoryTracer* tracer) {
    tracer->EmitAllocation(sizeof(*this), MemoryType::Control);
    if (m_controller) {
        m_controller->Emit(tracer);
    }
    tracer->EmitObject(m_timeline);
}

}
