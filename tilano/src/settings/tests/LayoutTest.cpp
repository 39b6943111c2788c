/*
 * Applies small layout documents to a test scene and checks what reaches its nodes, or which error
 * is traced when loading fails. Apply writes the document next to the scene's path and passes only
 * that path to the loader, so finding the layout file is part of the test. Elements are matched
 * with the scene's children by position, and the name and type must then agree.
 */
#include "settings/Layout.h"

#include "settings/PropertyManager.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

class LayoutTest : public testing::Test {
protected:
    bool Apply(const std::string& document) {
        folder.Write("scene.tlnlayout", document);
        return LoadLayout({}, (folder / "scene.tln").string(), scene);
    }

    static std::string InRoot(const std::string& children) {
        return "<layout><Timeline name='Root'>" + children + "</Timeline></layout>";
    }

    test::SettingsFile settings;
    test::ToolEngine engine;
    test::CapturedTraces traces;
    test::TemporaryFolder folder;
    const Ref<Timeline> scene = test::MakeSmallScene();
    const Ref<TransformNode> mover = tilano_cast<TransformNode>(scene->GetChildren()[0]);
    const Ref<Node> inner = scene->GetChildren()[1];
};

TEST_F(LayoutTest, setsAlignmentsAndHighlightsChildForChild) {
    // The highlight ends in its alpha: 0x33 is 51, and 51 / 255 gives 0.2. The third element has
    // no child to go with and is ignored without failing the load.
    EXPECT_TRUE(Apply(InRoot(R"(<TransformNode name="Mover" halign="right" valign="center" highlight="FF000033"/>
                                <TransformNode name="Inner" halign="Center" valign="bottom"/>
                                <Surplus/>)")));
    EXPECT_EQ(mover->LayoutAlignment.Value(), (Alignment{Alignment::End, Alignment::Center}));
    EXPECT_EQ(mover->Highlight.Value(), (Color{1, 0, 0, 0.2f}));
    // Alignment words are case-sensitive: "Center" is not recognised and leaves Start, while
    // "bottom" in the same element still takes effect.
    EXPECT_EQ(inner->LayoutAlignment.Value(), (Alignment{Alignment::Start, Alignment::End}));
}

TEST_F(LayoutTest, stopsAtWhatDoesNotFitTheScene) {
    // This element would centre the second child. Its alignment staying at the default shows that
    // loading stops at the bad first element.
    const std::string sibling = "<Timeline name='Inner' halign='center'/>";
    for (const auto& [document, trace] : std::initializer_list<std::pair<std::string, const char*>>{
             {"", "Failed to read buffer"},
             {"<layout", "Invalid layout xml file"},
             {"<other/><layout/>", "Invalid layout xml file"},
             {"<layout><a/><b/></layout>", "wrong number of root Timelines"},
             {InRoot("<TransformNode/>" + sibling), "Could not find name attribute"},
             {InRoot("<TransformNode name='mover'/>" + sibling), "does not match name Mover"},
             {InRoot("<Camera name='Mover'/>" + sibling), "Type mismatch"}}) {
        SCOPED_TRACE(document);
        // Without this, a message from an earlier case could satisfy the check below.
        traces.Clear();
        EXPECT_FALSE(Apply(document));
        EXPECT_TRUE(traces.Contains(TraceLevel::Error, trace));
        EXPECT_EQ(inner->LayoutAlignment.Value(), Alignment());
    }
}

TEST_F(LayoutTest, aSettingMovesTheLayoutsToAnotherFolder) {
    EXPECT_EQ(GetLayoutPath(u"Scenes/Main.tln"), u"Scenes/Main.tlnlayout");
    PropertyManager::GetPropertyManager()->SetProperty(PropertyManager::LAYOUT_FILE_LOCATION, u"/layouts");
    // Only the file name survives the move; the scene's own folder, Scenes, is not repeated under
    // the new one.
    EXPECT_EQ(GetLayoutPath(u"Scenes/Main.tln"), u"/layouts/Main.tlnlayout");
}

}
}
