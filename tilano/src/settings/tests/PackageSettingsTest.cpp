/*
 * Checks in which order settings and style sheets are looked up in the engine's own file, the
 * application package and the system's package folder. The tests write XML files to these places,
 * hand a Java context or its assets to the class under test and read the result. Values and style
 * names differ by source, so a result tells which file it came from.
 */
#include "jni/JObject.h"
#include "settings/PropertyManager.h"
#include "settings/StyleSelector.h"
#include "sys/system_properties.h"
#include "testing/DeviceRoot.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/ToolEngine.h"
#include "testing/java/JavaPackage.h"
#include "testing/java/Jvm.h"

namespace morvik::tilano {
namespace {

using test::SettingsFile;

constexpr jni::StaticClass<"com/korvi/testing/BrokenContext"> kBrokenContext;

std::string SheetWith(const std::string& styleName) {
    return "<resources><style name='" + styleName + "'/></resources>";
}

class PackageSettingsTest : public test::JvmTest {
protected:
    // This folder lies under the device root and not in the package fixture, so files left in it
    // could answer lookups of later tests.
    ~PackageSettingsTest() override { std::filesystem::remove_all(test::DeviceRoot() / kSystemFolder); }

    static void WriteSystemAsset(const std::string& name, const std::string& text) {
        test::DeviceRoot().Write(kSystemFolder + name, text);
    }

    static inline const std::string kSystemFolder = "system/app/morvik.apk/";
    test::JavaPackage package;
};

TEST_F(PackageSettingsTest, theOwnFileComesBeforeThePackageAndThatBeforeTheSystems) {
    const SettingsFile file("<A>1</A>");
    package.Write("xml/FxProps.xml", SettingsFile::Document("<A>2</A><B>2</B>"));
    const test::ToolEngine engine;
    const auto manager = PropertyManager::GetPropertyManager();
    const auto values = [&] {
        return std::array{manager->GetProperty(u"A", 0), manager->GetProperty(u"B", 0), manager->GetProperty(u"C", 0)};
    };
    // No context has been set yet, so the package is not consulted and B still gives the fallback
    // 0.
    EXPECT_EQ(values(), (std::array{1, 0, 0}));
    manager->SetJavaContext(package.context);
    EXPECT_EQ(values(), (std::array{1, 2, 0}));
    WriteSystemAsset("xml/FxProps.xml", SettingsFile::Document("<A>3</A><B>3</B><C>3</C>"));
    // Passing the same context again makes the manager look once more, which is how it finds the
    // system file written after the first call.
    manager->SetJavaContext(package.context);
    // A is in all three files, B in two and C in one, so 1, 2, 3 shows each key answered by the
    // earliest source that has it.
    EXPECT_EQ(values(), (std::array{1, 2, 3}));
}

TEST_F(PackageSettingsTest, aPackageWhoseLookupThrowsIsPassedOver) {
    package.Write("xml/FxProps.xml", SettingsFile::Document("<A>2</A>"));
    WriteSystemAsset("xml/FxProps.xml", SettingsFile::Document("<A>3</A>"));
    const test::ToolEngine engine;
    const auto manager = PropertyManager::GetPropertyManager();
    const ContextObject context = kBrokenContext.NewInstance(String(package.Path().string()));

    manager->SetJavaContext(context);

    // The package holds a 2 that cannot be reached through this context. Getting 3 shows that the
    // exception did not keep the system's file from being read.
    EXPECT_EQ(manager->GetProperty(u"A", 0), 3);
}

TEST_F(PackageSettingsTest, theSystemSheetLoadsOnceItIsAllowedAndThere) {
    StyleSelector selector;
    // Select answers an unknown name with the shared default style, so comparing identities tells
    // whether the sheet was loaded.
    const auto isKnown = [&] { return selector.Select(NameHash("System")) != DefaultStyle::Instance(); };
    // Permission, context and file are added one at a time, and the style is known only with all
    // three. The failed attempts are not remembered, or the last lookup would miss the new file.
    EXPECT_FALSE(isKnown());
    selector.SetLoadSystemStyleSheet(true);
    EXPECT_FALSE(isKnown());
    selector.SetJavaContext(package.context);
    EXPECT_FALSE(isKnown());
    WriteSystemAsset("stylesheet/style.xml", SheetWith("System"));
    EXPECT_TRUE(isKnown());
}

TEST_F(PackageSettingsTest, aSheetIsReadInTheLanguageOfTheUserOrElseOfTheProduct) {
    struct Case {
        const char *language, *country, *expected;
    };
    // Each sheet holds a single style named after its variant, so the first style's name
    // identifies the file that was read.
    for (const std::string variant : {"fr-CA", "fr", "en-US"}) {
        package.Write("style." + variant + ".xml", SheetWith(variant));
    }
    package.Write("style.xml", SheetWith("plain"));
    for (const auto& [language, country, expected] :
         std::initializer_list<Case>{{"fr", "CA", "fr-CA"}, {"fr", "", "fr"}, {"en", "", "plain"}, {"", "", "en-US"}}) {
        // These properties belong to the whole process, so both are set for each case before a new
        // sheet is parsed.
        __system_property_set("persist.sys.language", language);
        __system_property_set("persist.sys.country", country);
        const auto sheet = MakeRef<StyleSheet>();
        ASSERT_TRUE(sheet->ParseDocument(package.assets, u"style.xml"));
        EXPECT_EQ(sheet->GetStyles()[0]->GetName().ToStdString(), expected);
    }
}

}
}
