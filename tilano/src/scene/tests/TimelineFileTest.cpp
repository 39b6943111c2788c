/*
 * Checks what a scene keeps when it is saved, loaded, reloaded or cloned, with links to other
 * scene files among its nodes. A test builds a tree in built, turns it into a reader with Saved,
 * loads that into the separate tree of stage, and compares what is drawn, picked or found there.
 * Since the two trees share no nodes, whatever shows up in stage has come through the file, apart
 * from live timelines handed to Reload.
 */
#include "scene/FindNode.h"
#include "scene/LinkNode.h"
#include "scene/Null.h"

#include "core/callables/ScopeExit.h"
#include "drawables/effects/ColorBlendEffect.h"
#include "testing/DeviceRoot.h"
#include "testing/engine/Content.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Stage.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

#include <thread>

namespace morvik::tilano {
namespace {

using test::Add;
using test::AddTimeline;
using test::Box;

// The order of the members matters: the engine is given the host's address, so the host must be
// built before it and destroyed after it, and both trees are made while the engine exists.
struct TimelineFileTest : testing::Test {
    TimelineFileTest() { ClassFactory::Instance().AddType<Box>(u"Box"); }

    // A reader that stands in the element of the scene that was built.
    Ref<Deserializer> Saved() {
        const auto in = test::MakeContent([&](Serializer& out) { EXPECT_TRUE(built->Save(out)); });
        in->PushNode("Node");
        return in;
    }

    // The position and the Guid are fixed so that tests can recognize them on whatever takes the
    // link's place.
    Ref<LinkNode> AddLink(const String& path) {
        const auto link = Add<LinkNode>(*built, u"link");
        link->FilePath = path;
        link->Position = {7, 0, 0};
        link->Guid = Guid("{12345678-1234-1234-1234-123456789abc}");
        return link;
    }

    // A link reaches this file by the path "intro/scene"; the folders before it are not part of a
    // link's path.
    static void WriteLinkedScene() {
        const Ref<Timeline> linked = test::Stage().root;
        Add<Box>(*linked, u"linked");
        test::DeviceRoot().Write("data/designer/chunk/intro/scene", test::SceneBytes(*linked));
    }

    test::TestHost host;
    test::ToolEngine engine{&host};
    Ref<Timeline> built = test::Stage().root;
    test::Stage stage;  // plays what was loaded
};

TEST_F(TimelineFileTest, aLoadedScenePlaysDrawsAndSavesAsItWasBuilt) {
    // A marker is given by name, first frame and duration. The first ends at -5 + 20 - 1 = 14; the
    // empty one ends at its own start, 30, and not a frame before it.
    built->Markers.Set({{u"intro", -5, 20}, {u"", 30, 0}});
    const auto clip = AddTimeline(*built, u"clip");
    clip->AddMask(test::MakeMask({3, 0, 500, 500}));
    Animate(clip->Position, {{0, {0, 0, 0}}, {10, {100, 0, 0}}});
    // Fully transparent up to frame 5, so the first drawing shows neither the title nor the mask
    // of its clip.
    Animate(Add<Box>(*clip, u"title")->Opacity, {{0, 0}, {5, 0}, {10, 1}});
    Add<Box>(*built, u"photo");
    const std::string file = test::SceneBytes(*built);

    stage.root = test::LoadScene(file);
    ASSERT_TRUE(stage.root);
    stage.Step();
    EXPECT_EQ(stage.Draw(), "photo");
    // Playing must leave no trace in what is saved: the bytes are compared after a step.
    EXPECT_EQ(test::SceneBytes(*stage.root), file);
    stage.Step(7.5f);
    // At frame 7.5 the clip stands at 75 and its mask begins 3 further on, at 78. The photo comes
    // first because later children are drawn behind earlier ones.
    EXPECT_EQ(stage.Draw(), "photo +78 title -78");
    // The photo ends at 100 and the title reaches from 75 to 175, so only the title is hit.
    EXPECT_EQ(stage.Pick({170, 50}).size(), 1u);
    EXPECT_EQ(stage.root->Markers.Value()[0].name, u"intro");
    EXPECT_EQ(stage.root->Markers.Value()[0].EndFrame(), 14);
    EXPECT_EQ(stage.root->Markers.Value()[1].EndFrame(), 30);
}

TEST_F(TimelineFileTest, announcesEachNodeAndATimelinesEndAfterItsChildren) {
    Add<Null>(*AddTimeline(*built, u"clip"), u"a");
    Add<Null>(*built, u"b");
    std::string order;
    const function<void(Node*)> begin = [&](Node*) { order += '('; };
    const function<void(Node*)> end = [&](Node* node) { order += node->Name.Value().ToStdString() + ')'; };
    Node::BeginNodeSerialization().connect(begin);
    Node::EndNodeSerialization().connect(end);
    // The signals are static and would keep calling functions that refer to locals of this test.
    // The scope guard disconnects them even when an ASSERT returns early.
    const ScopeExit disconnect([&] {
        Node::BeginNodeSerialization().disconnect(begin);
        Node::EndNodeSerialization().disconnect(end);
    });

    ASSERT_TRUE(stage.root->Load(*Saved()));
    // Emptying the string here lets the reload be compared by itself.
    EXPECT_EQ(std::exchange(order, ""), "(((a)clip)(b)root)");
    ASSERT_TRUE(stage.root->Reload());
    EXPECT_EQ(order, "(((a)clip)(b)root)");
}

TEST_F(TimelineFileTest, aChildOfAnUnknownClassOrOneThatIsNoNodeIsLeftOut) {
    // The first child has a class that is not registered, the second names a class that is no
    // node. Load passes over both and still succeeds, while Reload from the same reader reports
    // failure.
    const auto in = test::MakeContent([&](Serializer& out) {
        out.WriteElement("Node", NameHash("OfANewerVersion"), [] { return true; });
        out.WriteElement("Node", NameHash("Texture"), [] { return true; });
        Add<Box>(*built)->Save(out);
    });
    EXPECT_TRUE(stage.root->Load(*in));
    EXPECT_EQ(stage.root->GetChildren().size(), 1u);
    EXPECT_FALSE(stage.root->Reload(*in, nullptr, {}));
}

TEST_F(TimelineFileTest, aTimelineThatFailedToLoadStillTakesChildren) {
    // The element carries no class, so the load fails. Whatever Load began must be ended on that
    // path too, or the box attached next would not be drawn.
    EXPECT_FALSE(
        stage.root->Load(*test::MakeContent([](Serializer& out) { out.WriteElement("Node", [] { return true; }); })));
    Add<Box>(*stage.root, u"box");
    stage.Step();
    EXPECT_EQ(stage.Draw(), "box");
}

TEST_F(TimelineFileTest, markersEndWhereTheirBytesDo) {
    struct Case {
        const char* what;
        List<uint32_t> words;
        bool loads;
        size_t markers;
    };
    // The words are a count, then two numbers, a name size and the name for each marker. In the
    // second case one whole marker is read and kept before the bytes run out. In the third,
    // 0x80000002 characters of two bytes come to 4 bytes in 32 bits, exactly what is left, so the
    // size must be checked without wrapping.
    for (const auto& [what, words, loads, markers] : std::initializer_list<Case>{
             {"none", {0}, true, 0},
             {"a count too large", {0xFFFFFFFF, 1, 2, 0}, false, 1},
             {"a name whose size wraps", {1, 1, 2, 0x80000002, 0}, false, 0},
         }) {
        SCOPED_TRACE(what);
        MarkerListProperty property;
        EXPECT_EQ(property.Load(*test::MakeContent([&](Serializer& out) { out.Write("Value", words); })), loads);
        EXPECT_EQ(property.Value().size(), markers);
    }
}

TEST_F(TimelineFileTest, reloadingTakesTheNewFileAloneAndLeavesTheTimelineWhereItStands) {
    built->AddMask(test::MakeMask({1, 0, 50, 50}));
    built->AddMask(test::MakeMask({2, 0, 50, 50}));
    Animate(built->Frozen, {{0, false}, {50, true}});
    Add<Box>(*built, u"box");
    ASSERT_TRUE(stage.root->Load(*Saved()));
    stage.root->Position = {100, 0, 0};

    // The second file differs from the first by one mask less and a constant Frozen, so anything
    // left over from the first load would show.
    built->RemoveMask(built->GetMasks().front());
    built->Frozen.SetConstant(false);
    stage.root->DetachAll();
    ASSERT_TRUE(stage.root->Reload(*Saved(), nullptr, {}));
    stage.Step();
    // The position 100 was set on the loaded timeline and stays; the 2 is the start of the only
    // mask in the new file. With the old masks kept there would be more than one pair of numbers.
    EXPECT_EQ(stage.Draw(), "+102 box -102");
    EXPECT_FALSE(stage.root->Frozen.IsAnimated());
}

TEST_F(TimelineFileTest, aLinkedSceneTakesThePlaceOfItsLink) {
    WriteLinkedScene();
    Add<Box>(*built, u"front");
    AddLink(u"intro/scene");
    Add<Box>(*built, u"back");
    ASSERT_TRUE(stage.root->Load(*Saved()));
    stage.Step();
    // The linked box is drawn between its neighbours, so the scene takes the link's place in the
    // order and, as the next line shows, its position.
    EXPECT_EQ(stage.Draw(), "back linked front");
    EXPECT_EQ(FindNode<Box>(stage.root, u"linked")->GetWorldMatrix().GetTranslation().x, 7);
    EXPECT_FALSE(FindNode<LinkNode>(stage.root, u"link"));
}

TEST_F(TimelineFileTest, aLinkAndTheAttachmentsOfOtherThreadsDoNotDisturbEachOther) {
    WriteLinkedScene();
    AddLink(u"intro/scene");
    const auto file = Saved();

    const Ref<Timeline> onScreen = MakeRef<Timeline>();
    // The temporary jthread joins at the end of the statement. So each attachment happens on
    // another thread, yet at a fixed point in the middle of the load, which makes the test
    // repeatable.
    const function<void(Node*)> attachElsewhere = [&](Node*) { std::jthread([&] { Add<Box>(*onScreen); }); };
    Node::EndNodeSerialization().connect(attachElsewhere);
    const ScopeExit disconnect([&] { Node::EndNodeSerialization().disconnect(attachElsewhere); });
    ASSERT_TRUE(stage.root->Load(*file));
    EXPECT_TRUE(FindNode<Box>(stage.root, u"linked"));
}

TEST_F(TimelineFileTest, aLinkStaysWhenItsFileIsMissingOrTheHostWantsItTo) {
    WriteLinkedScene();
    const auto link = AddLink(u"missing");
    ASSERT_TRUE(stage.root->Load(*Saved()));
    // The file exists this time, so only the host's mode can keep the link from being resolved.
    link->FilePath = u"intro/scene";
    host.modes = HOST_MODE_UNRESOLVED_LINKS;
    ASSERT_TRUE(stage.root->Load(*Saved()));
    // With the mode off again the second link could be resolved, but cloning must copy it as a
    // link. There are two children because the second Load added to those of the first.
    host.modes = 0;

    const Ref<Node> clone = stage.root->CloneRecursive();
    ASSERT_EQ(clone->GetChildren().size(), 2u);
    for (const Ref<Node>& child : clone->GetChildren()) {
        EXPECT_TRUE(tilano_cast<LinkNode>(child));
    }
}

TEST_F(TimelineFileTest, reloadingPutsALiveTimelineInThePlaceOfTheLinkWithItsGuid) {
    const auto live = MakeRef<Timeline>();
    live->Guid = AddLink(u"missing")->Guid;
    // The first timeline in the list does not have the link's Guid and must be passed over. The
    // link's own file is missing, so the live timeline is the only thing that can replace it.
    ASSERT_TRUE(stage.root->Reload(*Saved(), nullptr, {MakeRef<Timeline>(), live}));
    EXPECT_EQ(stage.root->GetChildren(), List<Ref<Node>>{live});
    EXPECT_EQ(live->Position.GetX(), 7);
}

TEST_F(TimelineFileTest, aReusedTimelineKeepsItsOwnMasksAndEffectsAndHasThoseOfItsLinkOnce) {
    const auto decorate = [](TransformNode& node) {
        node.AddMask(test::MakeMask({1, 0, 50, 50}));
        node.AddEffect(MakeRef<ColorBlendEffect>());
    };
    WriteLinkedScene();
    decorate(*AddLink(u"intro/scene"));
    ASSERT_TRUE(stage.root->Load(*Saved()));
    const Ref<Timeline> live = tilano_cast<Timeline>(stage.root->GetChildren().front());
    // The timeline already has the mask and effect of its link; these are one more of each, its
    // own. The right count is therefore 2 after any number of reloads.
    decorate(*live);
    const Ref<Effect> own = live->GetEffects().back();

    // The second round shows that what the link brought in the first is replaced and not added
    // again.
    for (int reload = 0; reload < 2; ++reload) {
        stage.root->DetachAll();
        ASSERT_TRUE(stage.root->Reload(*Saved(), nullptr, {live}));
        EXPECT_EQ(live->GetMasks().size(), 2u);
        EXPECT_EQ(live->GetEffects().size(), 2u);
        EXPECT_TRUE(live->GetEffects().Contains(own));
    }
}

}
}
