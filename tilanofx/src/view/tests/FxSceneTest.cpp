/*
 * Turns saved timelines into scenes of controls and checks how those controls nest, bind to nodes,
 * become active, reload and go away. Tests build nodes below a root, attach control records to
 * them, save the tree and load it directly or through a SceneLoader, which can read ahead on
 * another thread. Outline then gives the control tree as text to compare, while the captured
 * traces show why something was left out. Work left to the host is finished with Settle or
 * StepFrames before results are read.
 */
#include "view/FxScene.h"

#include "content/LibraryManager.h"
#include "controls/FxSceneContainer.h"
#include "graphics/TextureLibrary.h"
#include "host/FxHost.h"
#include "host/ids/NativeWeakIdTable.h"
#include "object/TypeRegistry.h"
#include "scene/FindNode.h"
#include "scene/LinkNode.h"
#include "settings/StyleSelector.h"
#include "testing/CapturedTraces.h"
#include "testing/DeviceRoot.h"
#include "testing/TestWindow.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Texts.h"
#include "testing/fx/ControlScenes.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;

// Writes down the stations of its life, and rejects the attribute "Bad".
class Diarist : public FxType<Diarist, FxNodeControl> {
public:
    static constexpr TypeIdentity kIdentity{Guid("{5CE7E000-0000-0000-0000-000000000001}"), u"Diarist"};
    // Shared by all instances, so entries of several controls stand in the order in which they
    // happened. The Scene fixture empties it before each test.
    static inline std::string diary;

    static Ref<Diarist> CreateInstance(FxObject* parent) { return CreateControl<Diarist>(parent); }

    bool OnLoad(const ControlAttributes& attributes) override {
        FxNodeControl::OnLoad(attributes);
        Note("load");
        // Only the presence of "Bad" counts, not its value; false makes the load drop this
        // control.
        return !attributes.Contains(u"Bad");
    }
    void PostLoad() override { Note(GetNode() ? "bound" : "unbound"); }
    void OnPreUnload() override { Note("leaving"); }
    void OnUnload() override { Note("gone"); }

protected:
    explicit Diarist(FxObject* parent) : FxType(parent) {}

private:
    void Note(const std::string& what) const { diary += GetName().ToStdString() + ":" + what + " "; }
};

// Built at namespace scope, so the type is registered before a test loads a record that names it.
const TypeRegistration<Diarist> registration;

// The controls below an object, each followed by its children in brackets.
std::string Outline(const FxObject& object) {
    // Asks for direct children only and leaves deeper ones to the recursion, so each control
    // appears once. A timeline "Clip" with one child "Leaf" gives "Clip(Leaf)", and siblings are
    // parted by a space.
    std::string text;
    for (const Ref<FxObject>& child : object.GetChildrenByType(typeids::kFxObject, FxObject::kChildrenOnly)) {
        text += (text.empty() ? "" : " ") + child->GetName().ToStdString();
        text += child->GetChildCount() > 0 ? "(" + Outline(*child) + ")" : "";
    }
    return text;
}

class Scene : public SceneTest {
protected:
    Scene() { Diarist::diary.clear(); }

    CapturedTraces traces;
};

TEST_F(Scene, controlsNestAsTheirNodesDoAndBadRecordsAreSkipped) {
    const auto outer = AddControl<FxTimelineControl>(AddTimeline(root, u"Plain"), u"Outer");
    const auto withoutFactory = AddTimeline(outer, u"Abstract");
    // No factory exists for this type, so the node gets no control. Its child Inner is then hung
    // on the nearest control above, Outer, just as Outer itself skips the plain timeline over it.
    // A record that fails costs its own control, not those below or beside it.
    ControlInformation::AddTo(*withoutFactory, typeids::kFxControl, u"Abstract");
    AddControl<FxNodeControl>(withoutFactory, u"Inner");
    AddControl<Diarist>(outer, u"Rejecting", {{u"Bad", u""}});
    AddControl<FxNodeControl>(root, u"Last");

    EXPECT_EQ(Outline(*files.Load(*root)), "Outer(Inner) Last");
    EXPECT_TRUE(traces.Contains("Unable to create object for given type id:{10673"));
    EXPECT_TRUE(traces.Contains("Control load handler fail"));
}

TEST_F(Scene, aTimelineControlOnAnotherKindOfNodeStaysUnbound) {
    ControlInformation::AddTo(*AddNode<TransformNode>(root, u"Plain"), typeids::kFxTimelineControl, u"Misplaced");

    const auto misplaced = Show(*root)->GetDescendant<FxTimelineControl>(u"Misplaced");
    // The control exists although it has no timeline, so a call to play must be harmless and leave
    // it not playing.
    misplaced->PlayFrames(0, 5, PlaybackMode::Once, 1, true, 0, Interpolate::NoEasing);
    StepFrames(1);

    EXPECT_FALSE(misplaced->GetNode());
    EXPECT_FALSE(misplaced->IsPlaying());
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "'Misplaced' needs a timeline"));
}

TEST_F(Scene, aControlOnALinkGetsTheLinkedTimeline) {
    const auto linked = AddTimeline(nullptr, u"Linked");
    AddControl<FxNodeControl>(linked, u"Far");
    const auto link = AddNode<LinkNode>(root, u"Link");
    // The linked file has to be in place before root is loaded, since the link is followed during
    // that load.
    DeviceRoot().Write("data/designer/chunk/linked.tln", SceneBytes(*linked));
    link->FilePath = u"linked.tln";
    link->Guid = Guid::GenerateNew();
    ControlInformation::AddTo(*link, typeids::kFxTimelineControl, u"Link");

    const Ref<FxScene> scene = files.Load(*root);

    // Far comes out beside Link and not inside it, unlike controls of directly nested nodes.
    EXPECT_EQ(Outline(*scene), "Link Far");
    EXPECT_TRUE(scene->GetDescendant<FxTimelineControl>(u"Link")->ContainsMarker(u"Intro"));
}

TEST_F(Scene, loadsOnceUntilItIsUnloaded) {
    AddControl<Diarist>(root, u"a");
    AddControl<Diarist>(root, u"b");
    const String path = files.Save(*root);
    const Ref<FxScene> scene = FxScene::Create(path, /*visible=*/false);
    EXPECT_FALSE(scene->GetVisibility());
    EXPECT_FALSE(scene->Load(path, true));

    scene->Unload();
    host.Settle();
    // The stages run across the whole scene: every control has loaded before the first is bound,
    // and every one is told of the unload before the first is gone.
    EXPECT_EQ(Diarist::diary, "a:load b:load a:bound b:bound a:leaving b:leaving a:gone b:gone ");
    EXPECT_EQ(scene->GetLoadedFile(), u"");
    EXPECT_FALSE(scene->FindControl(u"a"));

    ASSERT_TRUE(scene->Load(path, true));
    EXPECT_EQ(Outline(*scene), "a b");
    // The second load must bind controls to the new node tree, not to nodes of the one that was
    // unloaded.
    EXPECT_EQ(scene->GetDescendant<FxNodeControl>(u"a")->GetNode()->GetParent(), scene->GetNode());
}

TEST_F(Scene, whatItsNextFileBringsIsActiveWhereItIsInAView) {
    using controls::FxSceneContainer;
    AddControl<FxNodeControl>(AddControl<FxTimelineControl>(root, u"Clip"), u"Title");
    const String path = files.Save(*root);
    const Ref<Timeline> aroundRoot = AddTimeline(nullptr, u"Around");
    AddControl<FxSceneContainer>(aroundRoot, u"Slot", {{FxSceneContainer::kDefaultScene, path}});
    const Ref<FxScene> around = Show(*aroundRoot);
    const Ref<FxScene> scene = FxScene::Create(path, true);

    const auto isActiveAfterNextLoad = [&](FxScene& shown) {
        // Read before the unload, which empties the name.
        const String file = shown.GetLoadedFile();
        shown.Unload();
        host.Settle();
        EXPECT_TRUE(shown.Load(file, true));
        return shown.GetDescendant<FxNodeControl>(u"Title")->IsActive();
    };
    EXPECT_FALSE(isActiveAfterNextLoad(*scene));
    view->AddChild(scene);
    EXPECT_TRUE(isActiveAfterNextLoad(*scene));
    EXPECT_TRUE(isActiveAfterNextLoad(*around)) << "in its default scene";
    // The slot is looked up again because reloading the outer scene has replaced its controls.
    // From here the scene is in the view only by way of the container, and its next load must
    // still be active.
    around->GetDescendant<FxSceneContainer>(u"Slot")->SetScene(scene);
    EXPECT_TRUE(isActiveAfterNextLoad(*scene));
}

TEST_F(Scene, aFileNameIsAlsoTriedInLowerCase) {
    const String path = files.Save(*root, "Folder/title.tln");

    // The folder keeps its capital letter and the found path is reported: only the file's name is
    // lowered, since a path lowered as a whole would miss the folder where case matters.
    EXPECT_EQ(FxScene::Create(files.PathOf("Folder/Title.tln"), true)->GetLoadedFile(), path);
    EXPECT_FALSE(FxScene::Create(files.PathOf("Folder/Other.tln"), true));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "PreLoad, failed to load timeline="));
}

TEST_F(Scene, loadersReadAheadOnTheirOwnThreadsAndServeOneScene) {
    List<Ref<SceneLoader>> loaders;
    for (const String name : {u"One", u"Two"}) {
        const auto file = AddTimeline(nullptr, u"Root");
        AddControl<FxNodeControl>(file, name);
        loaders.push_back(SceneLoader::CreateInstance(files.Save(*file)));
    }
    {
        // The threads are declared after the lock and so are joined while it is still held. A
        // PreLoad that waited for the host lock would therefore hang here.
        const AutoHostLock renderThreadIsBusy;
        const std::jthread first([&] { loaders[0]->PreLoad(); });
        const std::jthread second([&] { loaders[1]->PreLoad(); });
    }
    for (const Ref<SceneLoader>& loader : loaders) {
        // With the files gone, the scenes can come only from what the loaders have read ahead.
        std::filesystem::remove(loader->GetPath().ToStdString());
    }

    EXPECT_EQ(Outline(*FxScene::Create(loaders[0], true)), "One");
    EXPECT_EQ(Outline(*FxScene::Create(loaders[1], true)), "Two");
    // The second scene from the same loader has no controls, as the first one has used up what was
    // read.
    EXPECT_EQ(Outline(*FxScene::Create(loaders[1], true)), "");
}

TEST(SceneReadAhead, hasTheTexturesAndTheStyleThatItsThreadAskedForBefore) {
    const RunningHost host(RunningHost::Graphics::Real);
    const TestWindow window(64, 48);
    const Ref<FxView> view = host.AddView(window);
    const TemporaryFolder folder;
    const auto sheet = [&](const std::string& color) -> String {
        return folder
            .Write(color + ".xml", "<resources version='1'><text name='Title'><textSize>40</textSize><textColor>#" +
                                       color + "</textColor></text></resources>")
            .string();
    };
    TextureLibrary& textures = LibraryManager::Instance().GetCurrentTextureLibrary();
    const Ref<Timeline> root = MakeScene(64, 48);
    const Ref<Text> text = AddText(*root, 20, {0, 40});
    text->StyleID = NameHash("Title");
    text->String = u"\u2588";  // a solid block
    AddSprite(*root, {40, 0, 64, 48}, MakePlainTexture(24, 48, colors::kBlue));
    const String library = folder.Write("library.tln", SceneBytes(*MakeScene(1, 1))).string();
    // The texture was saved with library.tln and is dropped before the scene is written, so the
    // scene's own file lacks it and the blue sprite depends on the library.
    textures.Clear();
    const auto loader = SceneLoader::CreateInstance(folder.Write("scene.tln", SceneBytes(*root)).string());
    StyleSelector::Instance().SetLoadSystemStyleSheet(false);  // as before the first scene of a process
    // This red style is fully applied beforehand. Red text in the picture would mean that PreLoad
    // used the host's current style and not the green one its own thread asked for.
    host->PushStyleSheetFromFile(sheet("FF0000"));
    host.Settle();

    {
        const AutoHostLock renderThreadIsBusy;
        std::jthread([&] {
            // Both requests are made while this thread holds the host lock, and PreLoad follows at
            // once on the same thread. It must take account of them without waiting for their turn
            // on the host; the join inside the block keeps the lock held until it is done.
            host->AddLibraryFromFile(library, 0);
            host->PushStyleSheetFromFile(sheet("00FF00"));
            EXPECT_TRUE(loader->PreLoad());
        }).join();
    }
    view->AddChild(FxScene::Create(loader, /*visible=*/true));
    host.Step(0);

    const Picture seen = window.Newest();
    EXPECT_TRUE(seen.Shows(10, 20, colors::kGreen));
    EXPECT_TRUE(seen.Shows(50, 20, colors::kBlue));
}

TEST_F(Scene, findsItsTexturesWheneverTheirLibraryComes) {
    AddSprite(*root, {0, 0, 8, 6}, MakePlainTexture(1, 1, colors::kRed))->Name = u"Sprite";
    const String library = files.Save(*root);
    LibraryManager::Instance().GetCurrentTextureLibrary().Clear();
    const String file = files.Save(*root);
    // Three stages meet the missing texture: a loader that has only read ahead, a scene outside
    // any view, and a scene being shown. Once the library comes, the first must be right when its
    // scene is created, the second when it enters the view, and the third without further help.
    const auto loader = SceneLoader::CreateInstance(file);
    ASSERT_TRUE(loader->PreLoad());
    const Ref<FxScene> created = FxScene::Create(file, true);
    const Ref<FxScene> shown = view->CreateScene(file, true);
    const auto isSpriteVisible = [](const Ref<FxScene>& scene) {
        return FindNode<Sprite>(scene->GetNode(), u"Sprite")->Visible.Value();
    };
    ASSERT_FALSE(isSpriteVisible(created) || isSpriteVisible(shown));

    host->AddLibraryFromFile(library, 0);

    EXPECT_TRUE(isSpriteVisible(FxScene::Create(loader, true)));
    view->AddChild(created);
    EXPECT_TRUE(isSpriteVisible(created));
    EXPECT_TRUE(isSpriteVisible(shown));
}

TEST_F(Scene, aCloneHasControlsAndAClockOfItsOwn) {
    AddControl<FxNodeControl>(AddControl<FxTimelineControl>(root, u"Clip"), u"Leaf");
    const Ref<FxScene> original = files.Load(*root);
    const Ref<FxScene> clone = FxScene::Clone(u"copy", original->GetTimeline(), true);
    view->AddChild(original);
    view->AddChild(clone);

    const auto clip = clone->GetDescendant<FxTimelineControl>(u"Clip");
    clip->PlayMarker(u"Loop", PlaybackMode::Once, 1, false, 0, Interpolate::NoEasing);
    StepFrames(2);

    EXPECT_EQ(Outline(*clone), "Clip(Leaf)");
    // With one frame a step, two steps to frame 12 mean that Loop starts at 10. The original's
    // clip stays at 0, so the two share neither nodes nor playback.
    EXPECT_EQ(clip->GetFrame(), 12);
    EXPECT_EQ(original->GetDescendant<FxTimelineControl>(u"Clip")->GetFrame(), 0);
}

TEST_F(Scene, destroyedByItsOwnListenerItLeavesNothingBehind) {
    AddControl<FxTimelineControl>(root, u"Clip");
    FxScene* scene = Show(*root);  // only the view holds it
    auto* clip = scene->GetDescendant<FxTimelineControl>(u"Clip").get();
    const NativeWeakId clipId = clip->GetNativeWeakId();
    // The listener destroys the scene in the middle of a playback step, after which the plain
    // pointers must not be used. These references and the weak id are what remains to look for
    // leftovers.
    const Ref<Node> nodes[] = {scene->GetNode(), clip->GetNode()};
    MessageCallbackListener<FxPlaybackInfo> listener([&](const Message<FxPlaybackInfo>&) { scene->DestroyScene(); });
    clip->GetPlaybackCompleteSource().Bind(&listener);

    scene->PlayMarker(u"Loop", PlaybackMode::Loop, 1, true, 0, Interpolate::NoEasing);
    // Three times the speed lets the clip finish within the four steps, while the scene's own loop
    // is still running when it is destroyed.
    clip->PlayMarker(u"Intro", PlaybackMode::Once, 3, true, 0, Interpolate::NoEasing);
    StepFrames(4);

    EXPECT_EQ(view->GetChildCount(), 0u);
    EXPECT_FALSE(GetNativeWeakIdTable().Get<FxObject>(clipId));
    // The test's reference must be the last one to the root. The root in turn still holds the
    // clip's node as a child, so it has to let go before that node can be counted.
    EXPECT_TRUE(nodes[0]->IsUniquelyReferenced());
    nodes[0]->DetachAll();
    EXPECT_TRUE(nodes[1]->IsUniquelyReferenced());
}

TEST_F(Scene, manyThreadsLoadPlayAndDropScenesWhileFramesRun) {
    AddControl<FxNodeControl>(AddControl<FxTimelineControl>(root, u"Clip"), u"Leaf");
    const String path = files.Save(*root);
    const auto churn = [&] {
        for (int round = 0; round < 30; ++round) {
            const Ref<SceneLoader> loader = SceneLoader::CreateInstance(path);
            EXPECT_TRUE(loader->PreLoad());
            const Ref<FxScene> scene = FxScene::Create(loader, true);
            view->AddChild(scene);
            const auto clip = scene->GetDescendant<FxTimelineControl>(u"Clip");
            clip->PlayMarker(u"Intro", PlaybackMode::Loop, 50, true, 0, Interpolate::NoEasing);
            clip->GetSnapshot({}, 1);
            clip->GetDescendant<FxNodeControl>(u"Leaf")->SetVisibility(false);
            EXPECT_EQ(clip->GetPlaybackSpeed(), 50);
            // Even rounds destroy a scene that was already unloaded, odd rounds one that is still
            // loaded.
            if (round % 2 == 0) {
                scene->Unload();
            }
            scene->DestroyScene();
            // The reference keeps the clip alive after its scene is gone, and stopping it then
            // must do no harm.
            clip->Stop();
        }
    };

    host->ResumeRendering();
    {
        const std::jthread threads[] = {std::jthread(churn), std::jthread(churn), std::jthread(churn)};
    }

    EXPECT_EQ(view->GetChildCount(), 0u);
}

TEST_F(Scene, controlsAreReportedWithTheNodesTheyStandFor) {
    const auto reportOf = [&](const String& controlName) {
        ControlInformation::AddTo(*root, typeids::kFxNodeControl, controlName);
        const Ref<FxScene> scene = files.Load(*root);
        const AutoHostLock lock;
        MemoryTracer tracer;
        tracer.Trace(scene->GetNode().get());
        // Tracing the nodes alone gives a base to subtract, which leaves what the scene adds. The
        // two names differ by 6 - 4 = 2 characters, hence the expected difference of two char16_t.
        const uint32_t nodesAlone = tracer.GetRoot(0)->bytes[MemoryType::Control];
        tracer.Trace(scene.get());
        return tracer.GetRoot(0)->bytes[MemoryType::Control] - nodesAlone;
    };

    EXPECT_EQ(reportOf(u"Longer") - reportOf(u"Long"), 2 * sizeof(char16_t));
}

TEST_F(Scene, aPartThatIsReadAnewKeepsReplacesOrLosesItsControl) {
    AddTimeline(AddControl<FxTimelineControl>(root, u"Outer"), u"Part");
    const Ref<FxScene> scene = Show(*root);
    const Ref<Timeline> part = FindNode<Timeline>(scene->GetNode(), u"Part");
    const auto reloadAs = [&](const String& name, const Guid& type) {
        const auto file = AddTimeline(nullptr, u"Part");
        if (!type.IsNull()) {
            ControlInformation::AddTo(*file, type, name);
        }
        const auto loader = SceneLoader::CreateInstance(files.Save(*file), part, true);
        // Connected before the reload, because it is through these signals that the scene learns
        // of a changed or missing control record.
        loader->m_controlUpdated.connect(scene.get(), &FxScene::OnControlUpdated);
        loader->m_controlCleared.connect(scene.get(), &FxScene::OnControlCleared);
        EXPECT_TRUE(CallAndWait(Rule::HostLock, [&] { return loader->Reload(); }));
        const Ref<FxControl> control = scene->FindControl(name);
        EXPECT_TRUE(!control || control->IsActive());
        return control;
    };

    const Ref<FxControl> created = reloadAs(u"New", typeids::kFxNodeControl);
    EXPECT_EQ(Outline(*scene), "Outer(New)");
    // A new name with the same type keeps the control object; a new type makes another one, and a
    // file without a record removes it. Outer must stay in place throughout.
    EXPECT_EQ(reloadAs(u"Renamed", typeids::kFxNodeControl), created);
    EXPECT_TRUE(fx_cast<FxTimelineControl>(reloadAs(u"Retyped", typeids::kFxTimelineControl)));
    EXPECT_EQ(Outline(*scene), "Outer(Retyped)");
    reloadAs(u"", Guid());
    EXPECT_EQ(Outline(*scene), "Outer");
}

}
}
