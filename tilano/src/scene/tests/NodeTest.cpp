/*
 * Builds small node trees and checks how they keep their order, own their children, and are
 * searched, cloned and stored. Children are listed front first, and a parent keeps its children
 * alive, so destroying the root frees whatever nobody else refers to. User data is held by kind
 * and travels through files as records of a type and a chunk. NodeFileTest writes a node with the
 * serializer and reads the result back, either into a second node or tag by tag.
 */
#include "scene/FindNode.h"
#include "scene/Null.h"
#include "scene/SceneStatistics.h"
#include "scene/UnknownUserdata.h"
#include "scene/properties/PropertyOverrideCollection.h"

#include "core/io/MemoryStream.h"
#include "testing/engine/Content.h"
#include "testing/engine/Stage.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using test::Add;

std::string NamesBelow(const Node& parent) {
    std::string names;
    for (const Ref<Node>& child : parent.GetChildren()) {
        names += child->Name.Value().ToStdString();
    }
    return names;
}

Ref<Node> Named(const String& name) {
    const auto node = MakeRef<Node>();
    node->Name = name;
    return node;
}

TEST(Node, keepsItsChildrenInTheOrderAskedFor) {
    for (const Ref<Node>& parent : {MakeRef<Node>(), Ref<Node>(MakeRef<Timeline>())}) {
        Node* b = Add<Node>(*parent, u"b");
        EXPECT_TRUE(parent->AttachBefore(b, Named(u"a")));
        EXPECT_TRUE(parent->AttachAfter(b, Named(u"c")));
        EXPECT_EQ(NamesBelow(*parent), "abc");

        b->SendToFront();
        EXPECT_EQ(NamesBelow(*parent), "bac");
        parent->SendChildToBack(parent->GetChildren().front());
        EXPECT_EQ(NamesBelow(*parent), "acb");

        EXPECT_FALSE(parent->Attach(nullptr));
        EXPECT_FALSE(parent->Attach(parent));
        EXPECT_FALSE(parent->GetChildren().back()->Attach(parent)) << "a ring has no end";
        EXPECT_FALSE(parent->AttachBefore(Named(u"stranger"), Named(u"d")));
        // Detaching a node that is no child succeeds, as the wanted state already holds, whereas
        // placing something next to such a node fails.
        EXPECT_TRUE(parent->Detach(Named(u"stranger")));
        EXPECT_TRUE(parent->Detach(b));
        EXPECT_EQ(NamesBelow(*parent), "ac");
    }
}

TEST(Node, aTreeDiesWithItsRootExceptWhatOthersHold) {
    const int before = stats::Count_Node.GetCurrentValue();
    Ref<Node> kept;
    {
        test::Stage stage;
        Add<Camera>(*stage.root);
        kept = Add<test::Box>(*test::AddTimeline(*stage.root));
        stage.Step();
        ASSERT_TRUE(kept->RenderEnabled());
    }
    // Compared with the count from before the stage, so nodes alive elsewhere do not matter. The
    // box held by kept is the one left over.
    EXPECT_EQ(stats::Count_Node.GetCurrentValue(), before + 1);
    EXPECT_EQ(kept->GetParent(), nullptr);
    EXPECT_FALSE(kept->RenderEnabled());
}

TEST(Node, findsTheWayUpToAnAncestor) {
    const auto root = MakeRef<Node>();
    const auto middle = Add<Node>(*root);
    const auto leaf = Add<Node>(*middle);
    List<Ref<Node>> chain;
    EXPECT_TRUE(leaf->GetParents(middle, chain));
    EXPECT_FALSE(middle->GetParents(leaf, chain));
    EXPECT_FALSE(leaf->GetParents(nullptr, chain));
    // The chain runs from the node itself up to and including the ancestor. The two failed calls
    // came after the good one, so this also shows that they add nothing.
    EXPECT_EQ(chain, (List<Ref<Node>>{leaf, middle}));
}

TEST(Node, isFoundByKindWithNameOrGuid) {
    const auto root = MakeRef<Timeline>();
    const auto null = Add<Null>(*root, u"title");
    const auto nested = Add<Timeline>(*Add<Timeline>(*root), u"title");
    Add<Timeline>(*root, u"title");
    nested->Guid = Guid("{12345678-1234-1234-1234-123456789abc}");

    EXPECT_EQ(FindNode<TransformNode>(root, u"title"), null);
    // The search goes down before it goes on sideways: the nested title is found ahead of the one
    // attached directly to the root after it. The Null of the same name is passed over because its
    // type does not fit.
    EXPECT_EQ(FindNode<Timeline>(root, u"title"), nested);
    EXPECT_EQ(FindNode<Timeline>(root, nested->Guid.Value()), nested);
    EXPECT_FALSE(FindNode<Camera>(root, u"title"));
    EXPECT_FALSE(FindNode<Timeline>(nullptr, u"title"));
}

TEST(Node, aCloneOfATreePlaysLikeItsOriginalButApartFromIt) {
    test::Stage stage;
    const auto original = test::AddTimeline(*stage.root, u"clip");
    original->Markers.Set({{u"intro", 0, 10}});
    Animate(Add<test::Box>(*original, u"box")->Position, {{0, {0, 0, 0}}, {10, {100, 0, 0}}});

    const Ref<Timeline> clone = tilano_cast<Timeline>(original->CloneRecursive());
    clone->InFrame = 2;
    stage.root->Attach(clone);
    stage.Step();
    stage.Step(5);

    // Element 12 of the matrix is the x translation. At frame 5 the original is at 100 * 5 / 10 =
    // 50, and the clone, which starts 2 frames later, is at 30.
    const auto xOfBoxIn = [](Node* clip) { return FindNode<test::Box>(clip, u"box")->GetWorldMatrix()[12]; };
    EXPECT_FLOAT_EQ(xOfBoxIn(original), 50);
    EXPECT_FLOAT_EQ(xOfBoxIn(clone), 30);
    EXPECT_EQ(clone->Markers.Value().size(), 1u);
}

TEST(Node, userDataSetOnACloneDoesNotReachTheOriginal) {
    const auto original = MakeRef<Node>();
    original->SetUserData(MakeRef<UnknownUserdata>(1));
    const Ref<Node> clone = original->Clone();

    const auto overrides = MakeRef<PropertyOverrideCollection>();
    overrides->Add(NameHash("Layer"));
    clone->SetUserData(overrides);
    EXPECT_TRUE(clone->IsPropertyOverridden(&clone->Layer));
    EXPECT_FALSE(clone->IsPropertyOverridden(&clone->Name));
    EXPECT_FALSE(original->IsPropertyOverridden(&original->Layer));

    // A second collection takes the place of the first, so Layer is no longer overridden. The
    // other kind of user data, taken over from the original, stays beside it.
    clone->SetUserData(MakeRef<PropertyOverrideCollection>());
    EXPECT_FALSE(clone->IsPropertyOverridden(&clone->Layer));
    EXPECT_TRUE(clone->GetUserData<UnknownUserdata>());
}

TEST(PropertyOverrideCollection, readsNoMoreIdsThanThereAre) {
    // The first word announces far more ids than the two that follow. Loading reports failure but
    // keeps 7 and 8, which the round trip below depends on.
    const uint32_t words[] = {0xFFFFFFFF, 7, 8};
    MemoryStream claim(words, sizeof words);
    PropertyOverrideCollection overrides;
    EXPECT_FALSE(overrides.Load(claim, nullptr));

    MemoryStream saved;
    ASSERT_TRUE(overrides.Save(saved, nullptr));
    saved.Seek(0, SeekOrigin::Begin);
    PropertyOverrideCollection loaded;
    EXPECT_TRUE(loaded.Load(saved, nullptr));
    EXPECT_TRUE(loaded.Contains(7) && loaded.Contains(8));
}

struct NodeFileTest : testing::Test {
    // A reader that stands in the node's element.
    Ref<Deserializer> Save() {
        const auto in = test::MakeContent([&](Serializer& out) { EXPECT_TRUE(node->Save(out)); });
        in->PushNode("Node");
        return in;
    }

    test::ToolEngine engine;
    Ref<Node> node = MakeRef<Node>();
};

TEST_F(NodeFileTest, savesWholeFrames) {
    node->InFrame = 9.6f;
    const auto loaded = MakeRef<Node>();
    ASSERT_TRUE(loaded->Load(*Save()));
    // 9.6 is rounded to the nearest whole frame, not cut down to 9.
    EXPECT_EQ(loaded->InFrame.Value(), 10);
    EXPECT_EQ(loaded->Duration.Value(), -1);
}

TEST_F(NodeFileTest, recordsOfClassesThatAreNoUserDataHereSurviveUnchanged) {
    ASSERT_TRUE(node->Load(*test::MakeContent([](Serializer& out) {
        out.Write("UserdataCount", 2);
        out.Write("UserdataType0", NameHash("OfAnotherTool"));
        out.Write("UserdataChunk0", 111);
        // Timeline names a class of the scene that is a node and no user data, so its record has
        // to be carried along just like that of an unknown class.
        out.Write("UserdataType1", NameHash("Timeline"));
        out.Write("UserdataChunk1", 222);
    })));
    const auto in = Save();
    const auto word = [&](Tag tag) {
        uint32_t value = 0;
        in->Read(tag, value);
        return value;
    };
    EXPECT_EQ(word("UserdataType0"), NameHash("OfAnotherTool"));
    EXPECT_EQ(word("UserdataChunk0"), 111u);
    EXPECT_EQ(word("UserdataType1"), NameHash("Timeline"));
    EXPECT_EQ(word("UserdataChunk1"), 222u);
}

TEST_F(NodeFileTest, readsTheOneRecordOfAnOlderFile) {
    // Registered before loading, since the object has to be created from nothing but its class
    // hash.
    ClassFactory::Instance().AddType<PropertyOverrideCollection>(u"PropertyOverrideCollection");
    ASSERT_TRUE(node->Load(*test::MakeContent([](Serializer& out) {
        out.Write("UserdataType", PropertyOverrideCollection::s_ClassNameHash);
        // The chunk has the collection's own layout, a count of 1 and then one id. There is no
        // UserdataCount, and the tags carry no index.
        out.Write("UserdataChunk", List<uint32_t>{1, NameHash("Enabled")});
    })));
    EXPECT_TRUE(node->IsPropertyOverridden(&node->Enabled));
}

TEST_F(NodeFileTest, failsWhenAnAnnouncedRecordIsMissing) {
    // One record is announced and has its type but no chunk, and the whole load fails for it.
    EXPECT_FALSE(node->Load(*test::MakeContent([](Serializer& out) {
        out.Write("UserdataCount", 1);
        out.Write("UserdataType0", NameHash("OfAnotherTool"));
    })));
}

}
}
