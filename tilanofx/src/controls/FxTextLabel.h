#pragma once

#include "controls/AntiAliasSettings.h"
#include "host/messages/MessageSource.h"
#include "object/FxNodeControl.h"
#include "scene/properties/Controller.h"
#include "text/rich/IRichTextNode.h"

namespace morvik::tilano {
class Text;
}

namespace morvik::fx::controls {

// The control of a text node. Its scene file may have it show a string of the application's resources, soften the
// edges of inline images, fade in each text that it is given in a view, and scroll as a marquee. On a node that is no
// text, the setters do nothing and the getters answer null or zeros.
//
// Any thread may call it, except for the last group. Setters return at once, and getters wait for the render thread.
class FxTextLabel : public FxType<FxTextLabel, FxNodeControl> {
public:
    class MarqueeController;
    class MarqueeParam;

    struct LayoutChangedParameters {
        Ref<FxTextLabel> label;
        SizeF layoutSize;
    };

    static constexpr TypeIdentity kIdentity{typeids::kFxTextLabel, u"morvik::fx::FxTextLabel"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/controls/FxTextLabel"> s_javaWrapperClass{};

    // Its attributes, beside those of AntiAliasSettings and MarqueeParam. The first is spelt so in scene files.
    static constexpr String kResourceName = u"Morvik Text Label ontrol resource name";
    static constexpr String kMarquee = u"Marquee";
    static constexpr String kAnimateOnChange = u"Animate OnChange";
    static constexpr String kAnimateAsyncOnly = u"Animate Async Only";
    static constexpr String kFadeInMs = u"Fade In (ms)";
    // The key of the preview state with the text to show.
    static constexpr String kPreviewText = u"TEXT";

    static Ref<FxTextLabel> CreateInstance(FxObject* parent);
    ~FxTextLabel() override;

    // ---- The text. What is equal to the present one changes nothing.
    //
    // A label with "Animate Async Only" fades in only the changes that are not from the render thread.

    virtual tilano::RichTextRef GetContent() const;
    virtual void SetContent(const tilano::RichTextRef& content);
    void SetContent(const tilano::RichTextRef& content, bool fromRenderThread);

    // Without the styles.
    String GetString() const;
    void SetString(const String& string);
    void SetString(const String& string, bool fromRenderThread);

    // ---- How a text ends that does not fit

    // A TextEllipsis. A marquee ignores the setter.
    int GetEllipsizeMode() const;
    void SetEllipsize(int mode);

    // A TextFadingDirection.
    int GetFadeoutMode() const;
    RealFloat GetFadeoutStrength() const;
    void SetFadeout(int mode, RealFloat strength);

    // Only the scene file makes a marquee.
    void SetEnableMarquee(bool /*enable*/) {}

    // ---- The last layout

    SizeF GetLayoutSize() const;
    SizeF GetSize() const override { return GetLayoutSize(); }
    RealFloat GetBaseFontSize() const;

    // Both are raised on the render thread after each layout, in this order.
    IMessageSource<SizeF>& GetLayoutSizeSource() { return m_layoutSizeSource; }
    IMessageSource<LayoutChangedParameters>& GetLayoutChangedSource() { return m_layoutChangedSource; }

    // ---- Under the host lock

    bool OnLoad(const ControlAttributes& attributes) override;
    void PostLoad() override;
    void OnUnload() override;
    void OnFreeze() override;
    void OnThaw() override;
    void Process(tilano::GraphicsDevice* device) override;
    void SaveStateForReset() override;
    // Also drops every listener for layouts.
    void Reset() override;
    bool SetPreviewState(const ControlAttributes& state) override;
    void Emit(tilano::MemoryTracer* tracer) override;

protected:
    explicit FxTextLabel(FxObject* parent = nullptr);

    virtual void LayoutChanged(const SizeF& size);
    Ref<tilano::Node> GetPlacedNode() const override;

private:
    struct SavedState {
        tilano::RichTextRef content;
        int ellipsis = 0;
        int fadingDirection = 0;
        RealFloat fadingStrength = 0;
        RealFloat opacity = 1;  // also where a fade-in ends
    };

    // Both do nothing without a text node.
    template <class Query>
    auto AskText(Query query) const;
    template <class Change>
    void ChangeText(Change change);

    void LoadResourceString(const ControlAttributes& attributes);
    void LoadFadeIn(const ControlAttributes& attributes);

    void ApplyAntiAlias(const tilano::RichTextRef& content) const;
    void BeginTextChange(bool fromRenderThread);
    void StopListening();
    void EndFadeIn();

    Ref<tilano::Text> m_text;
    SavedState m_saved;
    String m_resourceName = u"";
    String m_resourceString;  // null when there is none
    AntiAliasSettings m_antiAlias;
    Ref<MarqueeParam> m_marqueeParam;  // null without a marquee

    RealFloat m_fadeInDuration = 0;  // in seconds
    bool m_animateRenderThreadChanges = false;
    bool m_fadesInNext = false;  // with its next layout
    Ref<tilano::Controller<RealFloat>> m_fadeIn;

    MessageSource<SizeF> m_layoutSizeSource;
    MessageSource<LayoutChangedParameters> m_layoutChangedSource;
};

}
