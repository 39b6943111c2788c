/*
 * Checks the tree of objects: searching it, naming places in it, moving its parts, and which of
 * them are activated and processed. The fixture loads a scene but leaves it outside the view, so
 * its controls start inactive until a test adds it. Tests that care about the order of calls hang
 * Witness objects into the tree, which write to a shared log.
 */
#include "object/FxObject.h"

#include "testing/CapturedTraces.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;

// Writes down what happens to it.
class Witness : public FxControl {
public:
    Witness(FxObject* parent, const String& name, std::string& log) : FxControl(parent), m_log(log) {
        OnLoad({{attributes::kControlName, name}});
    }

    // The sign is written after the base call here, and before it in Deactivate. A parent's plus
    // therefore follows those of its children, and its minus comes ahead of theirs.
    void Activate(const Ref<FxView>& view) override {
        FxControl::Activate(view);
        Note("+");
    }
    void Deactivate(const Ref<FxView>& view) override {
        Note("-");
        FxControl::Deactivate(view);
    }
    void Process(tilano::GraphicsDevice*) override { onProcess(); }

    function<void()> onProcess;

private:
    void Note(const std::string& sign) { m_log += sign + GetName().ToStdString() + " "; }

    std::string& m_log;
};

// scene: A (a timeline with Deep, which has Twin), Twin, and a timeline without a name.
class ObjectTree : public SceneTest {
protected:
    ObjectTree() {
        const auto deep = AddControl<FxTimelineControl>(AddControl<FxTimelineControl>(root, u"A"), u"Deep");
        AddControl<FxNodeControl>(deep, u"Twin");
        AddControl<FxNodeControl>(root, u"Twin");
        AddControl<FxTimelineControl>(root, u"");
        scene = files.Load(*root);
    }

    // Giving the constructor a parent changes the tree, hence the host lock. The parent holds a
    // reference too, so a caller may drop the result.
    Ref<Witness> AddWitness(FxObject* parent, const String& name) {
        const AutoHostLock lock;
        return MakeRef<NativeWeakIdReferenced<Witness>>(parent, name, log);
    }

    std::string log;
    Ref<FxScene> scene;
};

TEST_F(ObjectTree, findsByNameCaselesslyAndChildrenBeforeGrandchildren) {
    // The answers keep the order of the question, with a dash where nothing fits. Deep is a
    // grandchild, and "Twi" is only the beginning of a name.
    EXPECT_EQ(NamesOf(scene->GetChildren({u"twin", u"Deep", u"a", u"Twi"})), "Twin - A -");
    EXPECT_EQ(NamesOf(scene->GetDescendants({u"DEEP", u"Nobody"})), "Deep -");
    // In pre-order the Twin below Deep would come first, but the scene's own child wins.
    EXPECT_EQ(scene->GetDescendant(u"Twin")->GetParent(), scene);
    EXPECT_FALSE(scene->GetDescendant<FxTimelineControl>(u"Twin"));
}

TEST_F(ObjectTree, findsByTypeInPreOrderDownToADepth) {
    struct Case {
        int depth;
        const char* found;
    };
    // Depth 0 finds nothing, 1 stops at the children, and -1 has no limit. The blank at the end of
    // the names comes before the empty name of the last timeline.
    for (const auto& [depth, found] :
         {Case{0, ""}, Case{1, "A Twin "}, Case{2, "A Deep Twin "}, Case{-1, "A Deep Twin Twin "}}) {
        EXPECT_EQ(NamesOf(scene->GetChildrenByType(typeids::kFxNodeControl, depth)), found) << depth;
    }
    // The index counts matches only: in the whole subtree A is 0 and Deep is 1. Among the children
    // there are just A and the nameless one, so index 2 finds nothing.
    EXPECT_EQ(scene->GetChildByType<FxTimelineControl>(1, FxObject::kWholeSubtree)->GetName(), u"Deep");
    EXPECT_FALSE(scene->GetChildByType<FxTimelineControl>(2, FxObject::kChildrenOnly));
    EXPECT_EQ(scene->GetDescendantCount(), 5u);
    EXPECT_EQ(scene->GetChildCountByType(typeids::kFxTimelineControl), 2u);
    EXPECT_EQ(scene->GetDescendantCountByType(typeids::kFxTimelineControl), 3u);
}

TEST_F(ObjectTree, pathsFollowAnObjectsPlaceAndLeadBackToIt) {
    const Ref<FxObject> a = scene->GetChild(u"A");
    const String sceneId = u"0000#morvik::fx::FxScene#0";
    EXPECT_EQ(a->GetFullID(), sceneId + u"/A#morvik::fx::FxTimelineControl#0");

    // Moving to the same parent puts A behind its siblings. The last part of each step is the
    // place among them, so A goes from 0 to 2 and the nameless timeline from 2 to 1, where its
    // place also stands in for the name, as 0001.
    a->Reparent(scene);
    EXPECT_EQ(a->GetFullID(), sceneId + u"/A#morvik::fx::FxTimelineControl#2");
    EXPECT_EQ(scene->GetChild(u"")->GetFullID(), sceneId + u"/0001#morvik::fx::FxTimelineControl#1");

    const Ref<FxObject> deep = a->GetChild(u"Deep");
    EXPECT_EQ(scene->GetDescendantByFullID(String(u"//") + deep->GetFullID() + u"/"), deep);
    // Paths must begin at the scene and, unlike names, match in case. The last one still has A at
    // its former place 0, where Twin is now.
    for (const String& astray :
         {String(u""), String(u"/"), String(u"A#morvik::fx::FxTimelineControl#2"), deep->GetFullID().ToLower(),
          sceneId + u"/A#morvik::fx::FxTimelineControl#0/Deep#morvik::fx::FxTimelineControl#0"}) {
        EXPECT_FALSE(scene->GetDescendantByFullID(astray)) << astray.ToStdString();
    }
}

TEST_F(ObjectTree, anObjectHasOneParentAndNeverLiesBelowItself) {
    const Ref<FxObject> a = scene->GetChild(u"A");
    const Ref<FxObject> deep = a->GetChild(u"Deep");
    const CapturedTraces traces;

    a->Reparent(deep);
    a->AddChild(a);
    a->AddChild(nullptr);
    scene->RemoveChild(deep);
    // Adding null is refused with the same trace as the two attempts to close a circle, which
    // makes three.
    EXPECT_EQ(traces.Count("would lie below itself"), 3u);
    EXPECT_TRUE(traces.Contains("not my child"));
    // Asks whether the argument is an ancestor of the object, not the other way round.
    EXPECT_TRUE(deep->IsAncestor(scene));
    EXPECT_FALSE(deep->IsAncestor(deep));

    scene->AddChild(deep);
    EXPECT_EQ(a->GetChildCount(), 0u);
    EXPECT_EQ(deep->GetParent(), scene);
}

TEST_F(ObjectTree, anIteratorEndsEvenWhenChildrenGoFromUnderIt) {
    const auto iterator = scene->GetChildIterator();
    iterator->GoToEnd();
    // Next must not go beyond the end. From there two steps back lead over the nameless timeline
    // to Twin; had Next moved on, they would stop one child later.
    iterator->Next();
    iterator->Previous();
    iterator->Previous();
    EXPECT_EQ(iterator->Get()->GetName(), u"Twin");

    scene->RemoveAllChildren();
    EXPECT_TRUE(iterator->IsEnd());
    EXPECT_FALSE(iterator->Get());
}

TEST_F(ObjectTree, controlsAreActiveWhileTheyAreAttachedBelowAView) {
    const Ref<Witness> outer = AddWitness(scene, u"outer");
    const Ref<Witness> inner = AddWitness(outer, u"inner");
    EXPECT_FALSE(inner->GetView());

    view->AddChild(scene);
    EXPECT_EQ(std::exchange(log, ""), "+inner +outer ");
    EXPECT_EQ(inner->GetView(), view);
    EXPECT_EQ(inner->GetScene(), scene);
    // A control made below an active parent is not activated by that, so no plus appears for it.
    // Deactivate still reaches it when the scene leaves the view.
    EXPECT_FALSE(AddWitness(scene->GetChild(u"Twin"), u"late")->IsActive());

    inner->Reparent(scene);
    EXPECT_EQ(std::exchange(log, ""), "-inner +inner ");
    view->RemoveChild(scene);
    EXPECT_EQ(log, "-late -outer -inner ");
}

TEST_F(ObjectTree, changesDuringProcessCountFromTheNextFrame) {
    const AutoHostLock lock;
    const Ref<FxObject> parent = FxNodeControl::CreateInstance(nullptr);
    const Ref<Witness> first = AddWitness(parent, u"first");
    AddWitness(parent, u"second")->onProcess = [&] { log += "second "; };
    first->onProcess = [&] {
        log += "first ";
        parent->RemoveAllChildren();
        AddWitness(parent, u"third")->onProcess = [&] { log += "third "; };
    };

    parent->Process(nullptr);
    parent->Process(nullptr);

    // The first pass still processes second, which was removed meanwhile, but not third, which was
    // added. The second pass finds third alone.
    EXPECT_EQ(log, "first second third ");
    // The pass must not hold on to the children it went through once it is over.
    EXPECT_TRUE(first->IsUniquelyReferenced());
}

TEST_F(ObjectTree, onlyControlsWhoseNodesWereUpdatedAreProcessed) {
    const auto a = scene->GetDescendant<FxTimelineControl>(u"A");
    // Atomic because frames may be processed on another thread than the test's.
    std::atomic<bool> processed = false;
    AddWitness(a, u"seen")->onProcess = [&] { processed = true; };
    view->AddChild(scene);
    const auto isProcessed = [&] {
        StepFrames(2);  // what has just been hidden is updated once more
        processed = false;
        StepFrames(1);
        return processed.load();
    };

    EXPECT_TRUE(isProcessed());
    a->SuppressProcess(true);
    EXPECT_FALSE(isProcessed());
    a->SuppressProcess(false);
    a->SetStill(true);
    EXPECT_FALSE(isProcessed());
    a->SetStill(false);
    a->SetVisibility(false);
    EXPECT_FALSE(isProcessed());
    // The witness writes to a local variable of this test, so it must leave the view before that
    // variable goes.
    view->RemoveChild(scene);
}

}
}
