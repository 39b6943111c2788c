/*
 * Tests the segment, slot and transition controls in a scene, and the option types that their
 * attributes are read into. The scenes are authored first and then shown, and the controls under
 * test are looked up in what is shown, except that ValidateTimelines gets the authored node.
 * Traces are captured, so that a refusal can be told by its message.
 */
#include "highlight/controls/ZarvoContent.h"
#include "highlight/controls/ZarvoSegment.h"
#include "highlight/controls/ZarvoTransition.h"
#include "scene/properties/Keyframes.h"
#include "testing/CapturedTraces.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::zarvo {
namespace {

using namespace tilano;
using fx::ControlAttributes;
using fx::controls::FxSceneContainer;
using test::AddControl;

class ThemeControls : public test::SceneTest {
protected:
    // Null when the control refuses its attributes.
    template <class Control>
    Ref<Control> Load(const ControlAttributes& attributes, List<Marker> markers = {}) {
        const Ref<Timeline> timeline = test::AddTimeline(nullptr, u"Root");
        AddControl<Control>(timeline, u"Piece", attributes)->Markers.Set(std::move(markers));
        // Kept in the fixture, so that the scene outlives this call. A second Load in the same
        // test replaces it.
        scene = Show(*timeline);
        return scene->GetDescendant<Control>(u"Piece");
    }

    const ControlAttributes kSides{{u"From Scene", u"From"}, {u"To Scene", u"To"}};
    test::CapturedTraces traces;
    Ref<fx::FxScene> scene;
};

TEST_F(ThemeControls, aSegmentReadsWhatItAccepts) {
    const auto plain = Load<ZarvoSegment>({});
    EXPECT_EQ(plain->GetSupportedMediaType(), SupportedMediaType::Either);
    EXPECT_EQ(plain->GetSupportedMediaFormat(), SupportedMediaFormat::Either);
    EXPECT_EQ(plain->GetMotionSuppressionType(), ContentMediaType::None);

    // A number may have a hex prefix or a leading zero: 0x1 is read as 1 and 02 as 2. The same 2
    // means Video for one attribute and Photos for another.
    const auto choosy = Load<ZarvoSegment>({{u"Supported Media", u"2"},
                                            {u"Media Format", u"0x1"},
                                            {u"Suppress Global Motion", u"02"},
                                            {u"Suppress Layer Name", u"Snow"}});
    EXPECT_EQ(choosy->GetSupportedMediaType(), SupportedMediaType::Video);
    EXPECT_EQ(choosy->GetSupportedMediaFormat(), SupportedMediaFormat::Portrait);
    EXPECT_EQ(choosy->GetMotionSuppressionType(), ContentMediaType::Photos);
    EXPECT_EQ(choosy->GetGlobalMotionSuppressionLayerName(), u"Snow");
}

TEST_F(ThemeControls, badAttributesDropTheControl) {
    struct Case {
        ControlAttributes attributes;
        const char* trace;
    };
    // Each refusal has its own reason: a value past the choices, a negative one, text that reads
    // as 0, which is no choice here, and a suppression without the layer name that it needs.
    for (const auto& [attributes, trace] : std::initializer_list<Case>{
             {{{u"Supported Media", u"4"}}, "parameter 'Supported Media'; value: '4'"},
             {{{u"Media Format", u"-1"}}, "parameter 'Media Format'; value: '-1'"},
             {{{u"Suppress Global Motion", u"abc"}}, "parameter 'Suppress Global Motion'; value: '0'"},
             {{{u"Suppress Global Motion", u"1"}}, "Suppress Layer Name property is missing"}}) {
        SCOPED_TRACE(trace);
        EXPECT_FALSE(Load<ZarvoSegment>(attributes));
        EXPECT_TRUE(traces.Contains(trace));
    }
    // A transition has no default for its sides, so one name without the other is refused.
    EXPECT_FALSE(Load<ZarvoTransition>({{u"From Scene", u"From"}}));
    EXPECT_TRUE(traces.Contains("To Scene property is missing"));
}

TEST_F(ThemeControls, timesComeFromTheMarkers) {
    struct Case {
        const char* what;
        List<Marker> markers;
        int duration, endFrame, switchFrame;
    };
    // The numbers of a marker are its start frame and its length. From 10 for 25 frames the last
    // is 10 + 25 - 1 = 34, and the switch comes at 22 - 10 = 12. With no length the end is the
    // start, 10, and not 9.
    for (const auto& [what, markers, duration, endFrame, switchFrame] :
         std::initializer_list<Case>{{"both", {{u"begin", 10, 25}, {u"switch", 22, 0}}, 25, 34, 12},
                                     {"a single frame, and no switch", {{u"begin", 10, 0}}, 0, 10, 0},
                                     {"no begin", {{u"switch", 22, 0}}, 0, 0, 0}}) {
        SCOPED_TRACE(what);
        const auto transition = Load<ZarvoTransition>(kSides, markers);
        EXPECT_EQ(transition->GetDurationInFrames(), duration);
        EXPECT_EQ(transition->GetEndFrame(), endFrame);
        EXPECT_EQ(transition->GetSwitchFrameNumber(), switchFrame);
    }
}

TEST_F(ThemeControls, aPiecePlaysFromAnyPlaceInItsMarkerAlsoAfterItsEnd) {
    const auto segment = Load<ZarvoSegment>({}, {{u"begin", 10, 5}});
    const auto playFrom = [&](RealFloat offset) {
        CallAndWait(fx::Rule::HostLock, [&] { ZarvoBase::PlayFrom(*segment, offset); });
    };
    // The marker covers frames 10 to 14, so an offset of 90 is held to 14, and playing stops
    // there.
    playFrom(90);
    EXPECT_EQ(segment->GetFrame(), 14);
    StepFrames(2);
    EXPECT_FALSE(segment->IsPlaying());

    // After the end it can start anew: 10 + 1 = 11, and two steps lead to 13.
    playFrom(1);
    StepFrames(2);
    EXPECT_EQ(segment->GetFrame(), 13);
}

TEST_F(ThemeControls, aPieceLosesItsAnimatedPivot) {
    // Neither key is zero, so a pivot that was still animated after three frames could not pass as
    // Vector3().
    Animate(AddControl<ZarvoSegment>(root, u"Piece")->PivotPosition, {{0, {5, 5, 0}}, {9, {50, 50, 0}}});
    const auto segment = Show(*root)->GetDescendant<ZarvoSegment>(u"Piece");
    StepFrames(3);
    EXPECT_EQ(segment->GetTransformNode()->PivotPosition.Value(), Vector3());
}

TEST_F(ThemeControls, aSegmentListsItsSlotsParentsFirst) {
    const auto node = AddControl<ZarvoSegment>(root, u"Piece");
    const auto outer = AddControl<ZarvoContent>(AddControl<fx::FxTimelineControl>(node, u"Group"), u"Outer");
    AddControl<ZarvoContent>(outer, u"Inner");
    // Last lies higher up than Outer, which is inside Group, but is listed after it: the search
    // goes down each branch before the next, not level by level. Group is no slot and is left out.
    AddControl<ZarvoContent>(node, u"Last");
    const auto segment = Show(*root)->GetDescendant<ZarvoSegment>(u"Piece");

    // GetZarvoContents needs the host lock.
    const fx::AutoHostLock lock;
    List<Ref<fx::FxObject>> slots;
    std::ranges::copy(segment->GetZarvoContents(), std::back_inserter(slots));
    EXPECT_EQ(test::NamesOf(slots), "Outer Inner Last");
}

TEST_F(ThemeControls, aTransitionTakesOnlyContainersForItsSides) {
    const auto node = AddControl<ZarvoTransition>(root, u"Piece", kSides);
    AddControl<FxSceneContainer>(node, u"From");
    // A timeline, but no scene container, so the lookup by type does not take it.
    // ValidateTimelines below asks only for timelines, and accepts it.
    AddControl<fx::FxTimelineControl>(node, u"To");
    const auto transition = Show(*root)->GetDescendant<ZarvoTransition>(u"Piece");
    EXPECT_TRUE(transition->GetFromContainer());
    EXPECT_FALSE(transition->GetToContainer());
    EXPECT_TRUE(traces.Contains("Transition needs a SceneContainer named To"));

    EXPECT_TRUE(ZarvoTransition::ValidateTimelines(node, u"From", u"To"));
    EXPECT_FALSE(ZarvoTransition::ValidateTimelines(node, u"From", u"Next"));
    EXPECT_TRUE(traces.Contains("Control Piece has no node Next inside"));
}

TEST(AuthoredChoice, namesItsOptionsForTheAuthoringTool) {
    EXPECT_EQ(ContentMediaType::GetAfterFxOptionsString(), "On Video|On Photos|On Both|None");
    EXPECT_EQ(SupportedMediaFormat::ToAfterFxString(SupportedMediaFormat::Landscape), "Landscape");
    // 4 is no option, and gives an empty text.
    EXPECT_EQ(SupportedMediaType::ToAfterFxString(4), "");
}

TEST(ContentMediaType, unitesAsSetsDo) {
    using enum ContentMediaType::Enum;
    for (const auto& [a, b, both] :
         std::initializer_list<std::array<ContentMediaType::Enum, 3>>{{None, None, None},
                                                                      {Video, Photos, Both},
                                                                      {Photos, None, Photos},
                                                                      {Both, None, Both},
                                                                      {Video, Video, Video}}) {
        EXPECT_EQ(ContentMediaType::Union(a, b), both);
        // The order of the two must not matter.
        EXPECT_EQ(ContentMediaType::Union(b, a), both);
    }
}

}
}
