/*
 * Saves a scene with one label, "Authored", and runs the Java label checks on it through the
 * "scene.file" property.
 */
#include "testing/fx/Labels.h"

namespace morvik::fx {
namespace {

using namespace test;

using LabelNatives = DrawingJvmTest;

// LabelChecks.java tells what the scene holds.
TEST_F(LabelNatives, passTheirChecksInJava) {
    const Ref<tilano::Timeline> root = AddTimeline(nullptr, u"Root");
    AddLabel(*root, u"Label", u"Authored");
    SceneFolder files;
    SetJavaProperty("scene.file", files.Save(*root).ToStdString());

    EXPECT_TRUE(RunJUnit("com.korvi.morvik.fx.controls.LabelChecks"));
}

}
}
