#include "controls/marquee/MarqueeParam.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "core/registry/ClassFactory.h"
#include "scene/Dirty.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

// It clips to the left and to the right only.
Ref<Mask> CreateBoxMask(const Vector3& origin, RealFloat width) {
    // Beyond any screen, yet near enough for a rasteriser to clip the corners precisely.
    constexpr RealFloat kReach = 32768;

    const Vector3 topLeft = origin + Vector3{0, kReach, 0};
    const Vector3 topRight = origin + Vector3{width, kReach, 0};
    const Vector3 bottomLeft = origin + Vector3{0, -kReach, 0};
    const Vector3 bottomRight = origin + Vector3{width, -kReach, 0};

    const auto mask = MakeRef<Mask>();
    mask->Mode = MaskMode::Add;
    mask->Type = MaskType::Triangles;
    mask->AddKeyframe(0, {topLeft, bottomLeft, bottomRight, bottomRight, topRight, topLeft});
    return mask;
}

}

// ---- The box

void FxTextLabel::MarqueeParam::SetUp(const Ref<Text>& text) {
    m_text = text;
    m_home = text->Position.Value();
    m_boxWidth = text->Size.Value().width;
    text->Size.SetConstant({0, text->Size.Value().height});
    CreateMarqueeTimeline();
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
    m_timeline->InFrame = 0;  // so that its clock is the parent's, and the text lives as before
    m_timeline->AddMask(CreateBoxMask(m_home, m_boxWidth));
    m_timeline->Layer = m_text->Layer.Value();
    m_timeline->LayerParent = m_text->LayerParent.Value();
    m_text->Layer = Node::kUnset;
    m_text->LayerParent = Node::kUnset;

    parent->AttachBefore(m_text, m_timeline);
    parent->Detach(m_text);
    m_timeline->Attach(m_text);
}

Ref<Node> FxTextLabel::MarqueeParam::GetPlacedNode() const {
    return m_text && m_text->GetParent() == m_timeline ? Ref<Node>(m_timeline) : Ref<Node>(m_text);
}

void FxTextLabel::MarqueeParam::Measure() {
    const RealFloat width = m_text->GetRenderRect().Width();
    if (width != m_textWidth) {
        EndMarquee();  // its passes were planned for another text
        m_textWidth = width;
    }
    if (m_timeline) {
        const RealFloat height = m_text->GetLayoutSize().height;
        m_timeline->Dimensions = SizeI{SaturatingCast<int>(m_boxWidth), SaturatingCast<int>(height)};
    }
    PlaceRestingText();
}

void FxTextLabel::MarqueeParam::PlaceRestingText() {
    if (m_state == State::Idle && m_textWidth > 0) {
        m_text->Position.SetX(IsTooWide() ? m_home.x : m_home.x + (m_boxWidth - m_textWidth) / 2);
    }
}

// ---- Scrolling

void FxTextLabel::MarqueeParam::Process() {
    if (m_state == State::Idle && IsTooWide()) {
        BeginMarquee();
    }
}

void FxTextLabel::MarqueeParam::BeginMarquee() {
    const MarqueeController::Track track{m_home.x, m_boxWidth, m_textWidth};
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
        Run();
    }
}

void FxTextLabel::MarqueeParam::EndMarquee() {
    m_textWidth = 0;
    if (m_state != State::Idle) {
        Halt(State::Idle);
        m_controller = nullptr;
        m_text->Position.SetX(m_home.x);
    }
}

void FxTextLabel::MarqueeParam::Run() {
    m_state = State::Running;
    m_text->Position.AddController(m_controller);
    Dirty::SetDirty();
}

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
