/*
 * Drives a text node for the application: changes are posted through ChangeText, and answers are
 * waited for through AskText. A new content or string passes BeginTextChange, which stops a
 * marquee and decides whether the change fades in; the layout that follows reaches LayoutChanged,
 * which tells the listeners, measures the marquee and starts the fade. OnLoad reads the
 * attributes, PostLoad finds the text and connects to its layouts, and OnUnload lets go of it.
 * SaveStateForReset keeps the values that Reset and EndFadeIn put back.
 */
#include "controls/FxTextLabel.h"

#include "content/IHostInterface.h"
#include "controls/marquee/MarqueeParam.h"
#include "core/diagnostics/Trace.h"
#include "graphics/GraphicsDevice.h"
#include "host/FxHost.h"
#include "image/FxImage.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"
#include "scene/properties/InterpolateController.h"
#include "scene/timeline/Timeline.h"
#include "text/Text.h"
#include "text/rich/RichTextImage.h"
#include "view/FxResourceManager.h"

#include <algorithm>

namespace morvik::fx::controls {

using namespace tilano;

namespace {

const TypeRegistration<FxTextLabel> registration;

[[maybe_unused]] const jni::Class& s_javaLayoutChangedClass =
    jni::StaticClass<"com/korvi/morvik/fx/controls/FxTextLabel$LayoutChangedParameters">::Descriptor();

// Ends at the opacity that the text has without it, which may have keyframes; and at once when a picture of a timeline
// around the text is due, which would lack it. It and the text hold each other until it is complete or removed.
class FadeIn : public InterpolateController<RealFloat> {
public:
    // m_opacity is a copy made before this controller is added to the property, so it goes on
    // giving the text's own opacity, keyframes included, without the fade.
    FadeIn(const Ref<Text>& text, RealFloat duration)
        : InterpolateController(0, text->Opacity.Value(), duration), m_text(text), m_opacity(text->Opacity) {}

    bool GetValue(RealFloat dt, RealFloat frame, RealFloat& value) override {
        if (IsPictureDue()) {
            m_elapsed = m_duration;
        }
        m_opacity.Update(dt, frame);
        // The goal moves along: if keyframes bring the opacity from 1 to 0.6 during the fade, it
        // ends at 0.6, not at the 1 that it started out for.
        m_to = m_opacity.Value();
        return InterpolateController::GetValue(dt, frame, value);
    }

private:
    bool IsPictureDue() const {
        const auto isAroundText = [this](const Ref<Timeline>& timeline) {
            const Node* node = m_text.get();
            // Climbs from the text towards the root. Stopping at the timeline leaves node set;
            // running out of parents leaves it null, so a timeline elsewhere in the tree does not
            // cut the fade short.
            while (node && node != timeline.get()) {
                node = node->GetParent();
            }
            return node != nullptr;
        };
        return std::ranges::any_of(Timeline::GetPendingFrozenTimelines(), isAroundText) ||
               std::ranges::any_of(Timeline::GetPendingSnapshotTimelines(), isAroundText,
                                   &Timeline::SnapshotRequestInfo::timeline);
    }

    const Ref<const Text> m_text;
    RealAnimatedProperty m_opacity;
};

}

Ref<FxTextLabel> FxTextLabel::CreateInstance(FxObject* parent) {
    return CreateControl<FxTextLabel>(parent);
}

FxTextLabel::FxTextLabel(FxObject* parent) : FxType(parent) {}

// A layout that is under way holds the node, which may so outlive its label.
FxTextLabel::~FxTextLabel() {
    StopListening();
}

template <class Query>
auto FxTextLabel::AskText(Query query) const {
    using Result = std::invoke_result_t<Query, const Text&>;
    return CallAndWait(Rule::HostLock, [&] { return m_text ? query(*m_text) : Result(); });
}

template <class Change>
void FxTextLabel::ChangeText(Change change) {
    PostWhileHeld(Rule::HostLock, this, [this, change = std::move(change)] {
        // Tested when the change runs, since OnUnload may have dropped the text after it was
        // posted.
        if (m_text) {
            change(*m_text);
        }
    });
}

// ---- The text

RichTextRef FxTextLabel::GetContent() const {
    return AskText([](const Text& text) { return text.GetContent(); });
}

void FxTextLabel::SetContent(const RichTextRef& content) {
    // Asked here, on the caller's thread. Inside the posted change the answer would be about the
    // thread that runs it, and kAnimateAsyncOnly could not tell the callers apart.
    SetContent(content, FxHost::Instance().IsRunningOnRenderThread());
}

void FxTextLabel::SetContent(const RichTextRef& content, bool fromRenderThread) {
    ChangeText([=, this](Text& text) {
        // Setting the same content again neither stops the marquee nor starts a fade.
        if (text.IsContentEqual(content)) {
            return;
        }
        if (m_antiAlias.enabled && !GraphicsDevice::GetUseMSAA()) {
            ApplyAntiAlias(content);
        }
        // Comes before the text is changed, so that m_fadesInNext is set by the time the layout
        // calls LayoutChanged.
        BeginTextChange(fromRenderThread);
        text.SetContent(content);
    });
}

String FxTextLabel::GetString() const {
    return AskText([](const Text& text) { return text.String.Value(); });
}

void FxTextLabel::SetString(const String& string) {
    SetString(string, FxHost::Instance().IsRunningOnRenderThread());
}

void FxTextLabel::SetString(const String& string, bool fromRenderThread) {
    ChangeText([=, this](Text& text) {
        if (string.View() != text.String.Value().View()) {
            BeginTextChange(fromRenderThread);
            text.String = string;
        }
    });
}

// Each change decides anew: one that does not fade also cancels a fade still waiting for its
// layout. With kAnimateAsyncOnly set, changes from the render thread appear at once and only those
// from other threads fade.
void FxTextLabel::BeginTextChange(bool fromRenderThread) {
    if (m_marqueeParam) {
        m_marqueeParam->EndMarquee();
    }
    // Not left to the layout, which may have other reasons, or arrive after the scene has come into a view.
    m_fadesInNext =
        m_fadeInDuration > 0 && (m_animateRenderThreadChanges || !fromRenderThread) && FadeDescendantTextLabels();
    Dirty::SetDirty();
}

void FxTextLabel::ApplyAntiAlias(const RichTextRef& content) const {
    List<RichTextRef> images;
    if (content) {
        content->GetItemsInternal(images, RichTextNodeType::Image);
    }
    // The attribute may hold another number; what lies outside None to High is cut to the nearer
    // end before the cast.
    const int level = std::clamp<int>(m_antiAlias.level, AntiAliasLevel::None, AntiAliasLevel::High);
    for (const RichTextRef& image : images) {
        FxImage::ApplyAntiAlias(rich_text_cast<RichTextImage>(image)->GetTexture(),
                                static_cast<AntiAliasLevel::Enum>(level), m_antiAlias.edges);
    }
}

// ---- How a text ends that does not fit. The node asks for no layout by itself when these change.

int FxTextLabel::GetEllipsizeMode() const {
    return AskText([](const Text& text) { return text.Ellipsis.Value(); });
}

void FxTextLabel::SetEllipsize(int mode) {
    ChangeText([=, this](Text& text) {
        // A label with a marquee keeps its ellipsis mode, also when Reset comes through here.
        if (!m_marqueeParam && text.Ellipsis.Value() != mode) {
            text.Ellipsis = mode;
            text.LayoutString();
        }
    });
}

int FxTextLabel::GetFadeoutMode() const {
    return AskText([](const Text& text) { return text.FadingDirection.Value(); });
}

RealFloat FxTextLabel::GetFadeoutStrength() const {
    return AskText([](const Text& text) { return text.FadingEdgeStrength.Value(); });
}

void FxTextLabel::SetFadeout(int mode, RealFloat strength) {
    ChangeText([=](Text& text) {
        if (text.FadingDirection.Value() != mode || text.FadingEdgeStrength.Value() != strength) {
            text.FadingDirection = mode;
            text.FadingEdgeStrength = strength;
            text.LayoutString();
        }
    });
}

// ---- Layouts

SizeF FxTextLabel::GetLayoutSize() const {
    return AskText([](const Text& text) { return text.GetLayoutSize(); });
}

RealFloat FxTextLabel::GetBaseFontSize() const {
    return AskText([](const Text& text) { return text.GetBaseFontSize(); });
}

void FxTextLabel::LayoutChanged(const SizeF& size) {
    const Ref<FxTextLabel> held(this);  // a listener may destroy the scene
    m_layoutSizeSource.RaiseMessage(size);
    m_layoutChangedSource.RaiseMessage(LayoutChangedParameters{held, size});

    if (m_marqueeParam) {
        m_marqueeParam->Measure();
    }
    // Cleared as it is read, so one change gives one fade, and a later layout for another reason
    // gives none.
    if (std::exchange(m_fadesInNext, false)) {
        // An older fade must be off the property first, or the new FadeIn would copy an opacity
        // that still has it.
        EndFadeIn();
        m_fadeIn = MakeRef<FadeIn>(m_text, m_fadeInDuration);
        m_text->Opacity.AddController(m_fadeIn);
    }
}

void FxTextLabel::StopListening() {
    if (m_text) {
        m_text->OnLayout.disconnect(this, &FxTextLabel::LayoutChanged);
        EndFadeIn();
    }
}

void FxTextLabel::EndFadeIn() {
    // m_fadeIn stays set after a fade has run its course, so this is also where a finished one is
    // let go.
    if (m_fadeIn) {
        m_text->Opacity.RemoveController(std::exchange(m_fadeIn, nullptr));
        m_text->Opacity = m_saved.opacity;
    }
}

// ---- Loading

bool FxTextLabel::OnLoad(const ControlAttributes& attributes) {
    LoadResourceString(attributes);
    m_antiAlias = AntiAliasSettings::Load(attributes, AntiAliasLevel::None,
                                          "FxTextLabel::OnLoad can NOT getFXDYNAMICIMAGE_ANTIALIAS_LEVEL_NAME, "
                                          "m_enableAntialias: %d, m_levelAntialias: %d \n");
    // A missing attribute is an empty optional, which compares less than 0, so it means no marquee
    // just as 0 does.
    if (FindInteger(attributes, kMarquee) > 0) {
        m_marqueeParam = MakeRef<MarqueeParam>(attributes);
    }
    LoadFadeIn(attributes);
    return FxNodeControl::OnLoad(attributes);
}

void FxTextLabel::LoadResourceString(const ControlAttributes& attributes) {
    const String* name = attributes.Find(kResourceName);
    m_resourceName = name ? *name : u"";
    // Null, not empty, stands for no resource: PostLoad then keeps the text that the node already
    // has.
    m_resourceString = String();

    const FxResourceManager& resources = *FxResourceManager::GetResourceManager();
    if (const int id = resources.GetStringIdentifierByName(m_resourceName)) {
        resources.GetString(id, m_resourceString);
    }
}

void FxTextLabel::LoadFadeIn(const ControlAttributes& attributes) {
    constexpr RealFloat kMsPerSecond = 1000;

    const bool animates = FindInteger(attributes, kAnimateOnChange) > 0;
    m_animateRenderThreadChanges = FindInteger(attributes, kAnimateAsyncOnly).value_or(0) == 0;
    // 250 ms become 0.25 s. Zero stands for no fade at all, whether kAnimateOnChange is off or the
    // duration is missing, and BeginTextChange tests for it.
    m_fadeInDuration = animates ? FindReal(attributes, kFadeInMs).value_or(0) / kMsPerSecond : 0;
}

void FxTextLabel::PostLoad() {
    FxNodeControl::PostLoad();
    m_text = tilano_cast<Text>(GetNode());
    if (!m_text) {
        Debug::Trace(TraceLevel::Error, "TextLabel load failed\n");
        return;
    }
    if (m_marqueeParam) {
        m_marqueeParam->SetUp(m_text);
    }
    m_text->OnLayout.connect(this, &FxTextLabel::LayoutChanged);
    // Set after connecting, so that its layout reaches LayoutChanged, and written straight to the
    // node, past BeginTextChange, so that this first text does not ask for a fade.
    if (!m_resourceString.IsNull()) {
        m_text->String = m_resourceString;
    }
}

Ref<Node> FxTextLabel::GetPlacedNode() const {
    const Ref<Node> box = m_marqueeParam ? m_marqueeParam->GetBox() : nullptr;
    return box ? box : FxNodeControl::GetPlacedNode();
}

// ---- The life of a scene

void FxTextLabel::OnUnload() {
    if (m_marqueeParam) {
        m_marqueeParam->EndMarquee();
    }
    // Has to come while m_text and m_saved still hold their values: EndFadeIn takes the fade off
    // the one and writes back the opacity from the other.
    StopListening();
    m_text = nullptr;
    m_marqueeParam = nullptr;
    m_saved = {};
    FxNodeControl::OnUnload();
}

void FxTextLabel::OnFreeze() {
    if (m_marqueeParam) {
        m_marqueeParam->PauseMarquee();
    }
}

void FxTextLabel::OnThaw() {
    if (m_marqueeParam) {
        m_marqueeParam->ResumeMarquee();
    }
}

void FxTextLabel::Process(GraphicsDevice* device) {
    if (m_marqueeParam) {
        m_marqueeParam->Process();
    }
    FxNodeControl::Process(device);
}

void FxTextLabel::SaveStateForReset() {
    FxNodeControl::SaveStateForReset();
    if (m_text) {
        m_saved = {GetContent(), GetEllipsizeMode(), GetFadeoutMode(), GetFadeoutStrength(), m_text->Opacity.Value()};
    }
}

void FxTextLabel::Reset() {
    FxNodeControl::Reset();
    // Unbound first, so that putting the old text back sends no message to the listeners from
    // before the reset.
    m_layoutSizeSource.UnbindAll();
    m_layoutChangedSource.UnbindAll();
    SetContent(m_saved.content);
    SetEllipsize(m_saved.ellipsis);
    SetFadeout(m_saved.fadingDirection, m_saved.fadingStrength);
    EndFadeIn();
}

bool FxTextLabel::SetPreviewState(const ControlAttributes& state) {
    if (!IsHostInMode(HOST_MODE_PREVIEW)) {
        return true;
    }
    if (const String* text = state.Find(kPreviewText)) {
        SetString(*text);
    }
    return FxNodeControl::SetPreviewState(state);
}

void FxTextLabel::Emit(MemoryTracer* tracer) {
    FxNodeControl::Emit(tracer);
    tracer->EmitAllocation(sizeof(FxTextLabel) - sizeof(FxNodeControl), MemoryType::Control);
    tracer->EmitAllocation(m_resourceName, MemoryType::Control);
    tracer->EmitAllocation(m_resourceString, MemoryType::Control);
    if (m_fadeIn) {
        m_fadeIn->Emit(tracer);
    }
    if (m_marqueeParam) {
        m_marqueeParam->Emit(tracer);
    }
}

}
