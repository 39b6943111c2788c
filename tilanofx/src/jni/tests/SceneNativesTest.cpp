/*
 * Saves a scene into a package, names both to Java through properties and runs the scene checks
 * there. The scene holds a Segment with a leaf control and a sprite, and two containers beside it.
 * SceneChecks_show is the way back from Java: it puts a scene into the view that the test added.
 */
#include "controls/FxSceneContainer.h"
#include "host/FxHost.h"
#include "jni/FxNatives.h"
#include "object/TypeRegistry.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"
#include "testing/java/JavaPackage.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;
using controls::FxSceneContainer;

// A type that Java knows only as a timeline control.
class Segment : public FxType<Segment, FxTimelineControl> {
public:
    static constexpr TypeIdentity kIdentity{Guid("{5CE7E000-0000-0000-0000-000000000002}"), u"Segment"};

    static Ref<Segment> CreateInstance(FxObject* parent) { return CreateControl<Segment>(parent); }

protected:
    explicit Segment(FxObject* parent) : FxType(parent) {}
};

// Made during static initialization, so the type is registered before a test body runs.
const TypeRegistration<Segment> registration;

using SceneNatives = DrawingJvmTest;

// SceneChecks.java tells what the scene holds.
TEST_F(SceneNatives, passTheirChecksInJava) {
    const Ref<Timeline> root = AddTimeline(nullptr, u"Root");
    const Ref<Timeline> clip = AddControl<Segment>(root, u"Clip");
    clip->Position = Vector3{10, 20, 0};
    AddControl<FxNodeControl>(clip, u"Leaf");
    AddSprite(*clip, {0, 0, 20, 20}, MakeQuadrants(20, 20));
    AddControl<FxSceneContainer>(root, u"Left");
    AddControl<FxSceneContainer>(root, u"Right");

    const JavaPackage package;
    SetJavaProperty("scene.file", package.Write("scenes/main.tln", SceneBytes(*root)));
    SetJavaProperty("scene.package", package.Path());
    const Ref<FxView> view = host.AddView();

    EXPECT_TRUE(RunJUnit("com.korvi.morvik.fx.SceneChecks"));
}

}
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_SceneChecks_show(JNIEnv* env, jclass, jobject scene) {
    using namespace morvik;
    jni::NativeCall call(env);
    // Takes the first view, so one must exist: the test adds it before it starts the Java class.
    fx::FxHost::Instance().GetViews()[0]->AddChild(call.Object<fx::FxScene>(scene));
}
