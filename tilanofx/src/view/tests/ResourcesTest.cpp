/*
 * Checks where FxResourceManager finds scenes and strings among Java packages and the disk, and
 * how ResourceParser numbers or rejects strings. The fixture makes its own package the
 * application's, tests write files into packages, and lookups go through the one manager. Each
 * written scene carries its source as its name, so the loaded name tells which package won. The
 * parser tests use no manager and feed it text through a buffer.
 */
#include "testing/CapturedTraces.h"
#include "testing/fx/ControlScenes.h"
#include "testing/java/JavaPackage.h"
#include "view/FxResourceManager.h"
#include "view/ResourceParser.h"

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;

class Resources : public HostedJvmTest {
protected:
    Resources() { manager.CreateResourceAccessWrapper(own.context); }

    static void WriteScene(const TemporaryFolder& package, const char* file, const String& name) {
        package.Write(file, SceneBytes(*AddTimeline(nullptr, name)));
    }

    // A failed load becomes "none". With empty assets the manager searches its own packages; with
    // a package's assets it looks in that one alone.
    std::string NameOfScene(const String& path, const AssetManagerObject& assets = {}) {
        const auto scene = manager.LoadTimeline(path, assets, /*prepare=*/true, /*applyLayout=*/true);
        return scene ? scene->Name.Value().ToStdString() : "none";
    }

    // Declared before the manager, so that it is there first and is destroyed last.
    JavaPackage own;
    FxResourceManager manager;
};

TEST_F(Resources, aSceneComesFromTheApplicationOrElseFromTheLastPackageThatHasIt) {
    const JavaPackage first;
    const JavaPackage second;
    WriteScene(own, "Scenes/all.tln", u"own");
    WriteScene(first, "Scenes/all.tln", u"first");
    WriteScene(first, "both.tln", u"first");
    WriteScene(first, "one.tln", u"first");
    WriteScene(second, "both.tln", u"second");
    std::vector<int> cookies;
    // Adding the first package again gives its old cookie 1, and does not move it behind the
    // second in the search order. The pointer must not be kept, since the next emplace_back may
    // move the elements.
    for (const JavaPackage* package : {&first, &second, &first}) {
        manager.AddAssetPath(package->Path().string(), &cookies.emplace_back());
    }
    EXPECT_EQ(cookies, (std::vector{1, 2, 1}));

    // The path differs from the written file in slash and case, and is found all the same.
    EXPECT_EQ(NameOfScene(u"Scenes\\All.tln"), "own");
    EXPECT_EQ(NameOfScene(u"both.tln"), "second");
    EXPECT_EQ(NameOfScene(u"one.tln"), "first");
    EXPECT_EQ(NameOfScene(u"both.tln", first.assets), "first");
    EXPECT_EQ(NameOfScene(u"one.tln", second.assets), "none");
    EXPECT_EQ(NameOfScene(u""), "none");

    // A new wrapper forgets the added asset paths, and the application itself has no such scene.
    manager.CreateResourceAccessWrapper(own.context);
    EXPECT_EQ(NameOfScene(u"both.tln"), "none");
}

TEST_F(Resources, aSceneOnTheDiskIsNoErrorOfThePackagesThatLackIt) {
    const TemporaryFolder disk;
    WriteScene(disk, "film.tln", u"film");
    // Leaves only an asset path to search, which has to miss before the disk is tried.
    manager.Reset();
    manager.AddAssetPath(own.Path().string());

    const CapturedTraces traces;
    EXPECT_EQ(NameOfScene((disk / "film.tln").string()), "film");
    EXPECT_EQ(traces.Texts(TraceLevel::Error), std::vector<std::string>{});
    EXPECT_EQ(NameOfScene(u"nowhere.tln"), "none");
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "nowhere.tln"));
}

TEST_F(Resources, stringsComeFromTheApplicationUntilAnotherPackageIsChosen) {
    const JavaPackage other;
    other.Write("values/strings.xml", R"(<resources><string name="title">Summer</string></resources>)");
    own.Write("values/strings.xml", R"(<resources><string name="title">Été</string></resources>)");
    // The identifier is looked up anew each time, so that it belongs to the package chosen at that
    // moment.
    const auto title = [&] {
        String text;
        return manager.GetString(manager.GetStringIdentifierByName(u"title"), text) ? text : u"none";
    };
    manager.CreateResourceAccessWrapper({});
    EXPECT_EQ(title(), u"none");

    manager.CreateResourceAccessWrapper(own.context);
    EXPECT_EQ(title(), u"Été");
    EXPECT_EQ(manager.GetStringIdentifierByName(u"unknown"), 0);

    ASSERT_TRUE(manager.UpdateResourcesWithPackageName(manager.RetrievePackageName(other.Path().string())));
    EXPECT_EQ(title(), u"Summer");

    manager.CreateResourceAccessWrapper(own.context);
    EXPECT_EQ(title(), u"Été");

    // A failed change does not fall back to the package chosen before: its strings are gone too.
    EXPECT_FALSE(manager.UpdateResourcesWithPackageName(u"no.such.package"));
    EXPECT_EQ(title(), u"none");
}

// The text is borrowed, and has no closing zero.
bool Parse(ResourceParser& parser, std::string_view text) {
    // These bytes end with this call while the parser lives on, so any string it gives out later
    // must be its own copy.
    const std::vector<uint8_t> bytes(text.begin(), text.end());
    const auto buffer = MakeRef<Buffer_Referenced<uint8_t>>();
    buffer->Assign(bytes.data(), bytes.size());
    return parser.Parse(buffer);
}

TEST(ResourceParser, numbersItsStringsFromOne) {
    ResourceParser parser;
    ASSERT_TRUE(Parse(parser, R"(<?xml version="1.0"?>
        <resources><string lang="fr" name="1">Thé &amp; café</string><string name="2"/></resources>)"));

    String value;
    EXPECT_TRUE(parser.GetValueByID(1, value));
    EXPECT_EQ(value, u"Thé & café");
    EXPECT_TRUE(parser.GetValueByID(2, value));
    // The variable still held the first string, so being empty shows that it was overwritten.
    EXPECT_TRUE(value.empty());
    EXPECT_FALSE(parser.GetValueByID(0, value));
    EXPECT_FALSE(parser.GetValueByID(3, value));
}

TEST(ResourceParser, saysWhyItRejectsAFile) {
    // Nodes count from one, and names must be consecutive numbers: after 1 the parser expects 2
    // and rejects 3. The name 99999999999 does not fit into 32 bits.
    for (const auto& [text, trace] : std::initializer_list<std::pair<const char*, const char*>>{
             {"", "invalidate content buffer"},
             {"<resources><string name='1'>cut", "Not well formed XML"},
             {" ", "\"\" is illegal name of root node"},
             {"<Resources/>", "\"Resources\" is illegal name of root node"},
             {"<resources><item name='1'/></resources>", "\"item\" is illegal name of node"},
             {"<resources><string id='1'/></resources>", "Node[1] has no attribute"},
             {"<resources><string name='99999999999'/></resources>", "Node[1] has an invalid String ID"},
             {"<resources><string name='1'/><string name='3'/></resources>", "Expect : 2, Actual : 3"}}) {
        SCOPED_TRACE(text);
        CapturedTraces traces;
        ResourceParser parser;
        EXPECT_FALSE(Parse(parser, text));
        EXPECT_TRUE(traces.Contains(trace));
    }
}

}
}
