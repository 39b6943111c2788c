/*
 * Tests views, texture libraries and style sheets through their Java entry points. ViewNatives
 * writes a scene with a Bell into a package and lets the host run by itself, so that Java checks
 * can drive it; one test pauses the host again to draw by Step alone. ResourceNatives writes files
 * that hold the same texture ID at different widths, and the width found afterwards tells which
 * source was used. Its helpers settle the host before they look at what a call has changed.
 */
#include "content/LibraryManager.h"
#include "graphics/OffScreenWindow.h"
#include "graphics/TextureLibrary.h"
#include "host/FxHost.h"
#include "jni/FxNatives.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"
#include "settings/StyleSelector.h"
#include "testing/CapturedTraces.h"
#include "testing/DeviceRoot.h"
#include "testing/TestWindow.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"
#include "testing/java/JavaPackage.h"
#include "view/FxResourceManager.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;

// Has the Java view play what it hears: a touch as its event's number, a sensor as its type followed by its digits.
class Bell : public FxType<Bell, FxNodeControl> {
public:
    static constexpr TypeIdentity kIdentity{Guid("{70C40000-0000-0000-0000-000000000002}"), u"Bell"};

    static Ref<Bell> CreateInstance(FxObject* parent) { return CreateControl<Bell>(parent); }

    void Activate(const Ref<FxView>& view) override {
        FxNodeControl::Activate(view);
        // Set before the handlers are added, because Ring uses the view without a null check and a
        // touch may come as soon as the handler is known.
        m_view = view;
        view->AddTouchHandler(this);
        view->AddSensorHandler(this, SensorType::All);
    }

    void Deactivate(const Ref<FxView>& view) override {
        view->RemoveTouchHandler(this);
        view->RemoveSensorHandler(this, SensorType::All);
        FxNodeControl::Deactivate(view);
    }

    TouchResult::Enum OnTouch(const Ref<Stroke>&, TouchEvent::Enum event, const Ref<Node>&, bool, int) override {
        Ring(event);
        return TouchResult::Handled;
    }

    void OnSensor(const SensorData& data) override {
        const Vector3& value = data.GetValue();
        // Type 1 with the values 2, 3 and 4 gives 1234. The digits can be told apart only while
        // each value is a whole number from 0 to 9.
        Ring(static_cast<int>(data.GetType() * 1000 + value.x * 100 + value.y * 10 + value.z));
    }

protected:
    explicit Bell(FxObject* parent) : FxType(parent) {}

private:
    void Ring(int number) const { m_view.load()->PlaySoundEffect(static_cast<SoundEffectConstants::Enum>(number)); }

    // Does not own the view. Atomic, so that Ring may read it while another thread runs Activate.
    std::atomic<FxView*> m_view = nullptr;
};

const TypeRegistration<Bell> registration;

// ViewChecks.java tells what the scene holds. The host runs at its own pace.
class ViewNatives : public DrawingJvmTest {
protected:
    ViewNatives() {
        const Ref<Timeline> root = AddTimeline(nullptr, u"Root");
        const Ref<Sprite> sprite = AddSprite(*root, {0, 0, 32, 24}, MakeQuadrants(32, 24));
        ControlInformation::AddTo(*sprite, Bell::GetTypeIdStatic(), u"Bell");
        SetJavaProperty("scene.file", package.Write("main.tln", SceneBytes(*root)));
        SetJavaProperty("scene.package", package.Path());
        host->ResumeRendering();
    }

    JavaPackage package;
};

TEST_F(ViewNatives, passTheirChecksInJava) {
    EXPECT_TRUE(RunJUnit("com.korvi.morvik.fx.ViewChecks"));
}

TEST_F(ViewNatives, surviveThreadsThatDoAnythingAtAnyTime) {
    EXPECT_TRUE(RunJUnit("com.korvi.morvik.fx.ViewStressChecks"));
    host.Settle();
    EXPECT_TRUE(host->GetViews().empty());
}

TEST_F(ViewNatives, theFirstViewSaysWhereShadersAreCachedOnceTheHostRests) {
    const TemporaryFolder cache;
    // Capturing begins before the view is made, so the trace cannot slip by before WaitFor looks
    // for it.
    const CapturedTraces traces;
    const Ref<FxView> view = FxView::CreateInstance();
    jni::TypeMarshal<Ref<FxView>>::Marshal(view).Call("setDeviceCachePath", String(cache.Path().string()));

    view->SetSurface({MakeRef<OffScreenWindow>(64, 48), DeviceFormat::RGBA8888, {64, 48}, {64, 48}});
    view->CreateScene((package.Path() / "main.tln").string(), /*visible=*/true);
    host.Step(0);

    EXPECT_TRUE(traces.WaitFor("Saved shader cache '" + cache.Path().string()));
}

using ImageNatives = HostedJvmTest;

TEST_F(ImageNatives, passTheirChecksInJava) {
    EXPECT_TRUE(RunJUnit("com.korvi.morvik.fx.ImageChecks"));
}

constexpr jni::StaticClass<"com/korvi/morvik/fx/FxTextureLibrary"> javaTextureLibrary;
constexpr jni::StaticClass<"com/korvi/morvik/fx/FxStyle"> javaStyle;

TEST_F(ViewNatives, aSpriteOnShowAppearsWhenALibraryBringsItsTexture) {
    const Ref<Timeline> root = MakeScene(8, 6);
    AddSprite(*root, {0, 0, 8, 6}, MakePlainTexture(1, 1, colors::kRed));
    package.Write("textures.tln", SceneBytes(*root));
    // The same scene is written twice: textures.tln while the library holds the red texture,
    // scene.tln after Clear. The scene thus names a texture that it does not bring, and the first
    // pixel check, which expects 0, relies on this.
    LibraryManager::Instance().GetCurrentTextureLibrary().Clear();
    const String sceneFile = package.Write("scene.tln", SceneBytes(*root)).string();

    const TestWindow window(8, 6);
    const Ref<FxView> view = host.AddView(window);
    const Ref<FxScene> scene = view->CreateScene(sceneFile, /*visible=*/true);
    // The fixture set the host running. From here on it draws when Step is called, so each pixel
    // check sees a known frame.
    host->PauseRendering();
    host.Step(0);
    ASSERT_EQ(window.PixelAt(4, 3), 0u);
    // Forgets the changes made by loading, so that IsDirty below speaks of the library alone.
    Dirty::ClearDirty();

    using Texts = List<String>;
    javaTextureLibrary.CallStatic<bool>("addLibrariesFromAPK", Texts{package.Path().string()}, Texts{u"textures.tln"},
                                        List<int>{0});
    host.Settle();
    EXPECT_TRUE(Dirty::IsDirty()) << "a host at rest would not draw it";
    host.Step(0);
    EXPECT_EQ(window.PixelAt(4, 3), colors::kRed);
}

class ResourceNatives : public HostedJvmTest {
protected:
    static constexpr uint32_t kTextureId = 4711;

    static TextureLibrary& Textures() { return LibraryManager::Instance().GetCurrentTextureLibrary(); }

    // A content file whose one texture can be told by its width.
    static std::string LibraryBytes(int width) {
        AutoHostLock lock;
        // No sprite uses this texture. It reaches the file because it is in the current library
        // when SceneBytes runs, so Clear has to wait until then. Without Clear, WidthFound could
        // find this texture instead of a loaded one.
        MakeQuadrants(width, 1)->ID = kTextureId;
        const std::string bytes = SceneBytes(*MakeScene(1, 1));
        Textures().Clear();
        return bytes;
    }

    int WidthFound() {
        host.Settle();
        const Ref<Texture> texture = Textures().FindRef(kTextureId);
        return texture ? texture->Width.Value() : 0;
    }

    JavaPackage package;
    const String packagePath = package.Path().string();
};

TEST_F(ResourceNatives, theFirstSourceThatHasATextureServesIt) {
    const String file = package.Write("file.tln", LibraryBytes(1)).string();
    package.Write("apk.tln", LibraryBytes(2));
    package.Write("assets.tln", LibraryBytes(3));
    const auto add = [](const char* method, const auto&... arguments) {
        EXPECT_TRUE(javaTextureLibrary.CallStatic<bool>(method, arguments...));
    };

    // The call returns true although this package does not exist, so only the width shows that
    // nothing came from it.
    add("addLibraryFromAPK", u"/no/package", u"apk.tln", 0);
    EXPECT_EQ(WidthFound(), 0);
    add("addLibraryFromFile", file, -1);
    EXPECT_EQ(WidthFound(), 1);
    // The last argument sets the place in the search order. 0 puts the APK ahead of the file, so 2
    // replaces 1; 1 puts the assets behind the APK, so 2 stays. Naming the APK again with 99 moves
    // it behind the assets, which gives 3.
    add("addLibraryFromAPK", packagePath, u"apk.tln", 0);
    EXPECT_EQ(WidthFound(), 2);
    add("addLibraryFromAssetManager", package.assets, u"name", u"assets.tln", 1);
    EXPECT_EQ(WidthFound(), 2);
    add("addLibraryFromAPK", packagePath, u"apk.tln", 99);
    EXPECT_EQ(WidthFound(), 3);
}

TEST_F(ResourceNatives, listsPreferTheDesignerFolderAndReachSpritesOnShow) {
    package.Write("packaged.tln", LibraryBytes(1));
    package.Write("designed.tln", LibraryBytes(2));
    const auto designed = DeviceRoot().Write("data/designer/designed.tln", LibraryBytes(3));
    const Ref<FxView> view = host.AddView();
    const Ref<Timeline> root = MakeScene(1, 1);
    // Width 9 occurs in no library file, so it would betray a scene that brought its own texture.
    // The Clear before SceneBytes keeps it out.
    const Ref<Texture> texture = MakeQuadrants(9, 1);
    texture->ID = kTextureId;
    ControlInformation::AddTo(*AddSprite(*root, {0, 0, 1, 1}, texture), FxNodeControl::GetTypeIdStatic(), u"Sprite");
    Textures().Clear();
    const Ref<FxScene> scene = view->CreateScene(package.Write("scene.tln", SceneBytes(*root)).string(), true);
    // Looks at the sprite on show and not at the library, so it also proves that a loaded scene
    // takes up the new texture.
    const auto widthShown = [&] {
        host.Settle();
        const auto sprite = tilano_cast<Sprite>(scene->GetDescendant<FxNodeControl>(u"Sprite")->GetNode());
        return sprite->GetTexture() ? sprite->GetTexture()->Width.Value() : 0;
    };
    using Texts = List<String>;

    javaTextureLibrary.CallStatic<bool>("addLibrariesFromAPK", Texts{packagePath}, Texts{u"packaged.tln"},
                                        List<int>{0, 0});
    EXPECT_EQ(widthShown(), 0) << "lists of different lengths";
    javaTextureLibrary.CallStatic<bool>("addLibrariesFromAPK", Texts{packagePath}, Texts{u"packaged.tln"},
                                        List<int>{0});
    EXPECT_EQ(widthShown(), 1);
    // The designed.tln in the package has width 2 and the one in the designer folder 3, so 3 shows
    // that the folder came first.
    javaTextureLibrary.CallStatic<bool>("addLibrariesFromAssetManager", List<AssetManagerObject>{package.assets},
                                        Texts{u"name"}, Texts{u"designed.tln"}, List<int>{0});
    EXPECT_EQ(widthShown(), 3);
    // This file lies in the device root, not in the package, and could reach later tests. The
    // checks above are EXPECT, so a failed one does not skip this line.
    std::filesystem::remove(designed);
}

TEST_F(ResourceNatives, withoutAContextAnApplicationFindsScenesInTheLastPackageThatItNamed) {
    FxResourceManager::GetResourceManager()->Reset();  // as the application starts
    const Ref<FxView> view = host.AddView();
    const JavaPackage skin;
    // Both packages hold a scene at the same path, so the name of its control tells which was
    // opened. as_const is needed because package, unlike skin, is not const, and both pairs must
    // have one type.
    for (const auto& [folder, name] : {std::pair(&std::as_const(package), u"Plain"), {&skin, u"Skin"}}) {
        const Ref<Timeline> root = MakeScene(1, 1);
        AddControl<FxNodeControl>(root, name);
        folder->Write("Scenes/main.tln", SceneBytes(*root));
        FxView::s_javaWrapperClass.CallStatic("setPackageResourcePath", String(folder->Path().string()));

        const Ref<FxScene> scene = view->CreateScene(u"Scenes/main.tln", /*visible=*/true);
        ASSERT_TRUE(scene);
        EXPECT_TRUE(scene->FindControl(name));
    }
}

TEST_F(ResourceNatives, aStyleSheetReplacesTheStylesBeforeIt) {
    const auto sheet = [&](int size) -> String {
        const std::string name = std::to_string(size) + ".xml";
        package.Write(name, "<resources version='1'><text name='Pushed'><textSize>" + std::to_string(size) +
                                "</textSize></text></resources>");
        return name;
    };
    const auto sizeAfter = [&](const char* method, const auto&... arguments) {
        EXPECT_TRUE(javaStyle.CallStatic<bool>(method, arguments...));
        host.Settle();
        int size = 0;
        StyleSelector::Instance().Select(NameHash("Pushed"))->GetValue(StyleHashValue::TextSize, size);
        return size;
    };

    EXPECT_EQ(sizeAfter("pushStyleSheetFromFile", packagePath + u"/" + sheet(10)), 10);
    EXPECT_EQ(sizeAfter("pushStyleSheetFromApk", packagePath, sheet(20)), 20);
    EXPECT_EQ(sizeAfter("pushStyleSheetFromAssetManager", package.assets, sheet(30)), 30);
    // This push returns true as well, but its package does not exist, so the size from the sheet
    // before it stays.
    EXPECT_EQ(sizeAfter("pushStyleSheetFromApk", u"/no/package", sheet(40)), 30);
}

}
}
