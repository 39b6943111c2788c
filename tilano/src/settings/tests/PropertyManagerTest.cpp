/*
 * Covers how PropertyManager converts texts, ranks its sources, saves what is set and reports
 * changes of the settings file. Most tests write the file first, then replace the singleton
 * through FreshManager and read from the new one, so that values come from disk and not from
 * memory. The last test runs an engine with a file observer instead, where the same manager must
 * notice edits while it lives.
 */
#include "settings/PropertyManager.h"

#include "core/io/SystemPath.h"
#include "settings/PropertySourceBuilder.h"
#include "settings/PropertySourceXml.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

#include <semaphore>

namespace morvik::tilano {
namespace {

using namespace std::chrono_literals;
using test::SettingsFile;
using Keys = PropertyKeys;

// The manager of an engine that has just started.
Ref<PropertyManager> FreshManager() {
    // Without the shutdown the existing manager would be returned, with what it read earlier.
    PropertyManager::ShutdownPropertyManager();
    return PropertyManager::GetPropertyManager();
}

class PropertyManagerTest : public testing::Test {
protected:
    // Keeps the singleton, which was filled from this test's file, from reaching the next test.
    ~PropertyManagerTest() override { PropertyManager::ShutdownPropertyManager(); }

    SettingsFile file;
};

TEST_F(PropertyManagerTest, readsATextAsTheTypeAskedFor) {
    struct Case {
        const char* text;
        bool flag;
        int number;
    };
    // Numbers are cut towards zero, text after them is ignored and large ones are capped at
    // INT_MAX. A flag does not go by the cut number: "-0.5fps" is 0 as an int and still true.
    for (const auto& [text, flag, number] : std::initializer_list<Case>{{"TRUE", true, 0},
                                                                        {"False", false, 0},
                                                                        {"no", false, 0},
                                                                        {"0", false, 0},
                                                                        {"59.9", true, 59},
                                                                        {"-0.5fps", true, 0},
                                                                        {"1e20", true, INT_MAX}}) {
        SCOPED_TRACE(text);
        file.Write(std::string("<Key>") + text + "</Key>");
        const auto manager = FreshManager();
        // The fallback is the opposite of what is expected, so a manager that merely handed it
        // back would fail. The 7 below does the same for numbers.
        EXPECT_EQ(manager->GetProperty(u"Key", !flag), flag);
        EXPECT_EQ(manager->GetProperty(u"Key", 7), number);
    }
}

TEST_F(PropertyManagerTest, theFirstSourceWithATextAnswers) {
    // An element without text does not count as an answer, so B is looked up in the next source
    // and gives 2, while A stays at 1.
    file.Write("<A>1</A><B/>");
    const auto manager = FreshManager();
    manager->AddPropertySource(MakeRef<PropertySourceXml>("<A>2</A><B>2</B>"));
    EXPECT_EQ(manager->GetProperty(u"A", 3), 1);
    EXPECT_EQ(manager->GetProperty(u"B", 3), 2);
    EXPECT_EQ(manager->GetProperty(u"C", u"fallback"), u"fallback");
}

TEST_F(PropertyManagerTest, theDefaultDocumentCountsOnlyWhileMonitoringIsOn) {
    // The file does not turn monitoring on yet, so the caller's 5 comes back and not the 10 of the
    // default document.
    EXPECT_EQ(FreshManager()->GetProperty(Keys::GLYPH_PER_TEXTURE_SIDE, 5), 5);
    file.Write(SettingsFile::kMonitored);
    const auto manager = FreshManager();
    EXPECT_EQ(manager->GetProperty(Keys::GLYPH_PER_TEXTURE_SIDE, 5), 10);
    EXPECT_EQ(manager->GetProperty(Keys::GAP_BOUNCING_SPEED, u""), u"3.000000");
    // The default document gives no value for this key, so the caller's fallback is used even with
    // monitoring on.
    EXPECT_EQ(manager->GetProperty(Keys::TEXT_VBO_THRESHOLD, 8), 8);
}

TEST_F(PropertyManagerTest, whatIsSetOutlivesTheManager) {
    struct Case {
        const char* what;
        std::string document;
    };
    for (const auto& [what, document] :
         std::initializer_list<Case>{{"an empty file", ""},
                                     {"a file that has the key", SettingsFile::Document("<Name>old</Name>")},
                                     {"a file that lacks it", SettingsFile::Document("")},
                                     {"a broken file", SettingsFile::Document("<Name")}}) {
        SCOPED_TRACE(what);
        file.WriteDocument(document);
        const auto manager = FreshManager();
        EXPECT_TRUE(manager->SetProperty(u"Name", u"a rather long first value"));
        // Shorter than the value before it, so a file that was not cut to its new length would
        // show. The brackets and the accent must also survive escaping and encoding.
        EXPECT_TRUE(manager->SetProperty(u"Name", u"<é>"));
        EXPECT_TRUE(manager->SetProperty(u"Flag", true));
        // A key that cannot be an element name is refused, as is a text with a NUL in it. The
        // explicit length 3 below keeps the String from ending at that NUL.
        EXPECT_FALSE(manager->SetProperty(u"a><b", true));
        EXPECT_FALSE(manager->SetProperty(u"Cut", String(u"a\0b", 3)));
        // Each new manager has only the file to read from, so this proves that the values were
        // written.
        EXPECT_EQ(FreshManager()->GetProperty(u"Name", u""), u"<é>");
        EXPECT_TRUE(FreshManager()->GetProperty(u"Flag", false));
    }
}

TEST_F(PropertyManagerTest, aSettingThatCannotBeWrittenFailsAndIsWrittenByTheNextFlush) {
    const auto manager = FreshManager();
    // A directory at the path to which the data is flushed keeps a file from being written there.
    const std::filesystem::path obstacle = ToSystemPath(GetPropertySourceBuilder().GetFlushDataPath());
    ASSERT_TRUE(std::filesystem::create_directory(obstacle));
    EXPECT_FALSE(manager->SetProperty(u"Flag", true));

    std::filesystem::remove(obstacle);
    // The failed call still left the value in the manager, so a flush can save it once the path is
    // free.
    manager->Flush();
    EXPECT_TRUE(FreshManager()->GetProperty(u"Flag", false));
}

TEST(PropertySourceXml, acceptsOnlyDocumentsThatDeclareUtf8) {
    using namespace std::string_view_literals;
    EXPECT_TRUE(PropertySourceXml::ValidateFormat("\xEF\xBB\xBF<?xml ENCODING=\"UTF-8\"?>"));
    // The sv suffix keeps the bytes after an embedded NUL, where a plain C string would end. The
    // cut to 15 characters removes just the closing quote, so the declaration is incomplete.
    for (const std::string_view document : {"<MaxFPS>1</MaxFPS>"sv, "\xFF\xFE encoding=\"utf-8\""sv,
                                            "\0 encoding=\"utf-8\""sv, "encoding=\"utf-8\""sv.substr(0, 15), ""sv}) {
        EXPECT_FALSE(PropertySourceXml::ValidateFormat(document)) << document;
    }
}

TEST_F(PropertyManagerTest, changesOfTheFileArriveWhileTheEngineRuns) {
    file.Write(SettingsFile::kMonitored);
    test::TestHost host;
    host.observer = MakeRef<FileObserver>();
    const test::ToolEngine engine(&host);
    const auto manager = PropertyManager::GetPropertyManager();
    std::counting_semaphore<> changes(0);
    manager->GetOnChange().connect([&] { changes.release(); });
    const auto awaitMaxFps = [&](int expected) {
        // One write can cause several notices, and an early one may come before the expected value
        // is readable. Notices are therefore used up until the value fits or ten seconds pass
        // without another.
        while (changes.try_acquire_for(10s)) {
            if (manager->GetProperty(Keys::MAX_FPS, 0) == expected) {
                return true;
            }
        }
        return false;
    };

    EXPECT_TRUE(manager->SetProperty(Keys::MAX_FPS, u"24"));
    EXPECT_TRUE(awaitMaxFps(24));
    file.Write(SettingsFile::kMonitored + "<MaxFPS>45</MaxFPS>");
    EXPECT_TRUE(awaitMaxFps(45));
    file.Write("<MaxFPS>50</MaxFPS>");  // the monitor ends itself from within its own notice
    EXPECT_TRUE(awaitMaxFps(50));
    // The handler refers to the local semaphore, which is destroyed before the engine, so it must
    // be disconnected first.
    manager->GetOnChange().clear();
}

}
}
