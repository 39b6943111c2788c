#include "content/LibraryManager.h"
#include "content/Resource.h"
#include "platform/FontPath.h"
#include "testing/CapturedTraces.h"
#include "testing/DeviceRoot.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Texts.h"
#include "testing/engine/ToolEngine.h"
#include "text/fallback/FontFallback.h"
#include "text/fallback/FontFallbackRules.h"
#include "text/fallback/ParseFamilySetRecords.h"
#include "text/fonts/BitmapFont.h"
#include "text/fonts/FontGenerator.h"
#include "text/fonts/FontLibrary.h"
#include "text/fonts/FontNameGenerator.h"
#include "text/fonts/FontTTFData.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace morvik::tilano {
namespace {

using namespace test;

// Gives an empty string if the file can't be opened, so a test that uses the result would fail
// later, on the font.
std::string ReadInstalledFont(const String& name) {
    std::ifstream file(platform::FontPath(FontGetPath(name).ToStdString()), std::ios::binary);
    return {std::istreambuf_iterator(file), {}};
}

// Builds a font outside the library. The attributes have to be set first, because the id is put
// together from them.
Ref<Font> MakeFont(const FontIdAttributes& attributes) {
    const auto font = MakeRef<BitmapFont>();
    font->SetAttributes(attributes);
    font->GenerateID();
    return font;
}

FontIdAttributes Face(const String& name, FontFlags::Enum flags = FontFlags::Regular, RealFloat height = 20) {
    return FontIdAttributes(u"", height, false, false, false, false).InFace(name, flags);
}

// Faces stay open as long as the process lives: each test that brings one gives it a name of its own.
struct Fonts : testing::Test {
    static FontLibrary::Reference Library() { return LibraryManager::Instance().GetCurrentFontLibrary(); }

    // Registers the bytes as font data and returns a font that refers to them by the id of the
    // data. The font itself is not in the library yet; the caller has to add it.
    static Ref<Font> Embed(const String& face, std::string_view bytes) {
        const auto data = MakeRef<FontTTFData>();
        data->ID = face + u" file";
        data->Data.Reference().Copy(bytes.data(), bytes.size());
        LibraryManager::Instance().GetCurrentFontTTFLibrary().Add(data, true);
        const Ref<Font> font = MakeFont(Face(face));
        font->FullFaceName = data->GetID();
        return font;
    }

    ToolEngine engine;
};

TEST_F(Fonts, anInstalledFaceHasMetricsAndGlyphsInEverySize) {
    const Ref<Font> small = FindFont(20);
    const Ref<Font> large = FindFont(100);
    EXPECT_EQ(small->GetGenerator(), large->GetGenerator());
    EXPECT_EQ(small->GetAscent(), 19);
    EXPECT_EQ(small->GetDescent(), 5);
    EXPECT_EQ(small->GetLineHeight(), 23);

    List<const Glyph*> glyphs;
    // Both calls append to the same list, so the large glyph is at 0 and the small one at 1.
    // Heights follow the size: 73 at 100 pixels makes 14.6 at 20, hence 15.
    large->GetGlyphs(u"H", glyphs);
    small->GetGlyphs(u"H", glyphs);
    EXPECT_NEAR(glyphs[0]->m_size.height, 73, 1);
    EXPECT_NEAR(glyphs[1]->m_size.height, 15, 1);
    EXPECT_EQ(glyphs[1]->m_advance.x, 15);
}

TEST_F(Fonts, aGlyphThatTheFaceLacksIsTraced) {
    const CapturedTraces traces;
    // 60000 is a glyph index here, not a character.
    EXPECT_FALSE(FindFont(20)->GetGlyph(60'000));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Unable to generate outline glyph index: 60000"));
}

TEST_F(Fonts, aGlyphThatNoTextureWouldHoldIsNotRendered) {
    const CapturedTraces traces;
    // The two larger heights must still give an entry, a null one, because front() is read for
    // them too.
    for (const int height : {3000, 10'000, INT_MAX}) {
        List<const Glyph*> glyphs;
        FindFont(height)->GetGlyphs(u"W", glyphs);
        EXPECT_EQ(glyphs.front() != nullptr, height == 3000) << height;
    }
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Unable to render glyph index"));
}

TEST_F(Fonts, idsTellTheAttributes) {
    // The height loses its fraction, 24.9 becoming 24, and the four flags add B, I, U and S in
    // this order. The A at the end goes with Antialias, so the second font lacks it.
    EXPECT_EQ(MakeFont({u"Sans", 24.9f, true, false, true, false})->GetID(), u"Sans24BUA");
    const Ref<Font> rough = MakeFont({u"Serif", 12, false, true, false, true});
    rough->Antialias = false;
    // MakeFont made an id before Antialias was changed, so it has to be made again.
    rough->GenerateID();
    EXPECT_EQ(rough->GetID(), u"Serif12IS");
}

TEST_F(Fonts, filesAreLookedForUnderConventionalNames) {
    List<String> paths;
    FontNameGenerator(u"A B", FontFlags::Bold).Generate(paths);
    ASSERT_EQ(paths.size(), 12u);
    // Short endings such as b come early in the list; the name without its blank and with the
    // style spelled out is the last but one.
    EXPECT_EQ(paths[1], u"/system/fonts/A Bb.otf");
    EXPECT_EQ(paths[10], u"/system/fonts/AB-Bold.ttf");
}

TEST_F(Fonts, familiesAreFoundByTheLastNameSoThatFilesComeFirst) {
    for (const auto style : {FontFlags::Regular, FontFlags::Bold, FontFlags::Italic, FontFlags::BoldItalic}) {
        List<String> paths;
        FontNameGenerator(u"URW Bookman", style).Generate(paths);
        // The file of the last path has to be installed: without a match, find_if returns the end,
        // and the index would be the size instead of one less.
        const auto found = std::ranges::find_if(
            paths, [](const String& path) { return std::filesystem::exists(platform::FontPath(path.ToStdString())); });
        EXPECT_EQ(found - paths.begin(), std::ssize(paths) - 1) << style;
    }
}

TEST_F(Fonts, theDevicesOwnFilesAreFoundButNoOthers) {
    // The ending bd is one of those tried for bold, so the face Own leads to this file.
    DeviceRoot().Write("system/fonts/Ownbd.ttf", ReadInstalledFont(u"DejaVuSerif.ttf"));
    DeviceRoot().Write("system/Outside.ttf", ReadInstalledFont(u"DejaVuSerif.ttf"));
    EXPECT_TRUE(Library()->FindFont(Face(u"Own", FontFlags::Bold))->IsLayoutInfoValid());
    // Outside.ttf lies one folder above the fonts and must not be reached through the name.
    EXPECT_FALSE(FindFont(20, u"../Outside")->IsLayoutInfoValid());
    // The String has 10 characters, the last of them a zero. Read as a C string, the name would
    // end before it and match the file written above.
    EXPECT_FALSE(FindFont(20, String(u"Ownbd.ttf\0", 10))->IsLayoutInfoValid());
}

TEST_F(Fonts, theLibraryAnswersWithItsLastMatch) {
    EXPECT_FALSE(FindFont(0, u"Nowhere"));
    const Ref<Font> first = FindFont(20);
    // The fraction of the height doesn't count, so 20.5 and 20 ask for the same font.
    EXPECT_EQ(Library()->FindFont(Face(kTestFace, FontFlags::Regular, 20.5f)), first);

    const Ref<Font> second = MakeFont(Face(kTestFace));
    second->GlyphIndexTranslation = {1, 2};
    // The same attributes give the same id, so the font is not added, yet the one already there
    // takes over its translation.
    EXPECT_FALSE(Library()->Add(second, true));
    EXPECT_EQ(first->GlyphIndexTranslation.Value().size(), 2u);

    second->ID = u"another";
    EXPECT_TRUE(Library()->Add(second, true));
    // Two fonts now answer to the same attributes, and the one added last wins.
    EXPECT_EQ(FindFont(20), second);
}

TEST_F(Fonts, aCollectionKeepsOnlyThoseInUse) {
    const Ref<Font> used = FindFont(20);
    // The test holds the font of 30 pixels just for this call, so the collection may drop it,
    // while used is held to the end.
    Library()->GetGlyphIndex('a', FindFont(30));
    Library()->GarbageCollection(true);
    EXPECT_EQ(Library()->GetCollection(), List<Ref<Font>>{used});
}

TEST_F(Fonts, anEmbeddedFaceLoadsWithTheSceneEvenAfterItWasMissed) {
    // The saved scene has to carry the face and its data, because the libraries are emptied before
    // it is loaded again.
    Library()->Add(Embed(u"Late", ReadInstalledFont(u"DejaVuSerif.ttf")), /*prepare=*/false);
    const std::string scene = SceneBytes(*MakeSmallScene());
    LibraryManager::Instance().ClearAllLibraries();
    // This miss must not stand in the way of the face that the load below brings.
    EXPECT_FALSE(FindFont(20, u"Late")->IsLayoutInfoValid());
    const Ref<Font> inUse = FindFont(30, u"Late");
    EXPECT_FALSE(inUse->IsLayoutInfoValid());

    ASSERT_TRUE(LoadScene(scene));
    EXPECT_TRUE(FindFont(20, u"Late")->IsLayoutInfoValid());
    // The font that is held stays the same object and becomes valid in place, so those who refer
    // to it need no new one.
    EXPECT_EQ(FindFont(30, u"Late"), inUse);
    EXPECT_TRUE(inUse->IsLayoutInfoValid());
}

TEST_F(Fonts, aStandInIsFoundByItsIdForAsLongAsATextHoldsIt) {
    const std::string otherFile = SceneBytes(*MakeSmallScene());
    const Ref<Font> standIn = FindFont(20, u"Nowhere");
    ASSERT_TRUE(LoadScene(otherFile));
    EXPECT_EQ(Library()->FindRef(standIn->GetID()), standIn);
}

TEST_F(Fonts, anEmbeddedFaceOutlivesItsLibraryEntry) {
    // Asks before the face exists, so the font added next has to win over this miss.
    FindFont(20, u"Brief");
    EXPECT_TRUE(Library()->Add(Embed(u"Brief", ReadInstalledFont(u"DejaVuSerif.ttf")), true));
    // This takes the entry out of the library; the face stays open, so a new size can still be
    // made from it.
    LibraryManager::Instance().ClearAllLibraries();

    List<const Glyph*> glyphs;
    FindFont(40, u"Brief")->GetGlyphs(u"W", glyphs);
    ASSERT_EQ(glyphs.size(), 1u);
    EXPECT_GT(glyphs[0]->m_size.width, 30);
}

TEST_F(Fonts, dataThatIsNoFontLeavesAFontWithoutGlyphs) {
    const CapturedTraces traces;
    const Ref<Font> font = Embed(u"Broken", "no font at all");
    // Adding succeeds although the data is unusable; the failure shows in the trace, in the null
    // glyph and in kNoGlyph.
    EXPECT_TRUE(Library()->Add(font, true));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Unable to create font Broken"));
    EXPECT_FALSE(font->GetGlyph(1));
    EXPECT_EQ(Library()->GetGlyphIndex('a', font), kNoGlyph);
}

TEST_F(Fonts, charactersFallBackThroughStylesAndFamilies) {
    DeviceRoot().Write("system/fonts/DroidSansJapanese.ttf", "");  // hides what else this machine may have for CJK
    struct Case {
        const char* what;
        FontIdAttributes request;
        CodePoint character;
        // The id of the expected font, or "none" where the chain has no font for the character.
        const char* id;
    };
    for (const auto& [what, request, character, id] : std::initializer_list<Case>{
             {"the very font", Face(u"Roboto", FontFlags::BoldItalic), 'a', "Roboto20BIA"},
             {"an oblique font", Face(kTestFace, FontFlags::BoldItalic), 'a', "DejaVuSans20BIA"},
             {"a simpler style", Face(u"DroidSans", FontFlags::BoldItalic), 'a', "DroidSans20BA"},
             {"a family without a bold face", Face(u"DejaVu Sans Light", FontFlags::Bold), 'a', "DejaVu Sans Light20A"},
             {"Hebrew", Face(u"Roboto", FontFlags::Bold), 0x5d0, "DroidSansArabic20A"},
             {"CJK", Face(u"Roboto"), 0x4e2d, "DroidSansFallback20A"},
             {"an unknown face", Face(u"Nowhere"), 'a', "DroidSansArabic20A"},
             {"in no font", Face(u"Roboto"), 0x10fffd, "none"},
             {"without a height", Face(u"Roboto", FontFlags::Regular, 0), 'a', "none"},
         }) {
        // The ids show what a request had to give up: DroidSans20BA has lost the italic, and
        // DejaVu Sans Light20A the bold.
        SCOPED_TRACE(what);
        const Ref<Font> font = FontFallback::Instance().GetChain(request)->GetFontForCharacter(character);
        EXPECT_EQ(font ? font->GetID() : u"none", id);
    }
}

TEST_F(Fonts, eachFaceThatIsMissingIsWarnedOfOnce) {
    const CapturedTraces traces;
    const auto show = [](const FontIdAttributes& request, CodePoint character) {
        FontFallback::Instance().GetChain(request)->GetFontForCharacter(character);
    };
    // Two requests for the missing face, in different styles and sizes, share one warning. A
    // character that no font has and an empty face name add none.
    show(Face(u"Never Installed", FontFlags::Bold), 'a');
    show(Face(u"Never Installed", FontFlags::Regular, 30), 'b');
    show(Face(u"DroidSans", FontFlags::BoldItalic), 0x10fffd);  // tries every fallback, too
    show(Face(u""), 'a');
    EXPECT_EQ(traces.Texts(TraceLevel::Warning),
              std::vector<std::string>{"Unable to find font Never Installed, another one takes its place\n"});
}

// Writes one family with a single name. The order of the files matters: with two of them, the
// second serves as the bold face.
std::string Family(const std::string& name, const std::vector<std::string>& files) {
    std::string text = "<family><nameset><name>" + name + "</name></nameset><fileset>";
    for (const std::string& file : files) {
        text += "<file>" + file + "</file>";
    }
    return text + "</fileset></family>";
}

TEST_F(Fonts, familyListsChooseFilesByNameAndStyle) {
    const auto write = [](const char* name, const std::string& families) {
        return DeviceRoot().Write(name, "<familyset>" + families + "</familyset>").string();
    };
    // The file of the family gone is not installed, so serif, the next family, answers for it. The
    // fallback list has the regular and the bold face in separate families.
    const FontFallbackRules rules(
        write("primary.xml", Family("gone", {"Gone.ttf"}) + Family("serif", {"DejaVuSerif.ttf"}) +
                                 Family("sans", {"Roboto-Regular.ttf", "Roboto-Bold.ttf"})),
        write("fallback.xml", Family("a", {"DejaVuSans.ttf"}) + Family("b", {"DejaVuSans-Bold.ttf"})));
    const auto faceFor = [&](const FontIdAttributes& request, CodePoint character) {
        return rules.GetChain(request)->GetFontForCharacter(character)->FaceName.Value();
    };
    EXPECT_EQ(faceFor(Face(u"sans", FontFlags::BoldItalic), 'a'), u"RobotoBold");
    EXPECT_EQ(faceFor(Face(u"gone"), 'a'), u"DejaVu SerifBook");
    // Roboto lacks the Hebrew letter, so the fallback list is searched, and a bold request prefers
    // the bold file of b to the regular one of a.
    EXPECT_EQ(faceFor(Face(u"sans", FontFlags::Bold), 0x5d0), u"DejaVu SansBold");

    FontIdAttributes request = Face(u"b");
    // The file name is written into the request itself.
    EXPECT_TRUE(rules.GetFontFileName(request));
    EXPECT_EQ(request.m_fileName, u"/system/fonts/DejaVuSans-Bold.ttf");
}

TEST_F(Fonts, aBrokenFamilyListGivesNoFamilies) {
    List<FamilySetRecord> records;
    // The first list opens with a good family. That one must not be left in records either, which
    // the three runs share.
    for (const std::string& text :
         {"<familyset>" + Family("a", {"DejaVuSans.ttf"}) + "<family/></familyset>",
          "<familyset>" + Family("a", {"Gone.ttf"}) + "</familyset>", std::string("<fonts/>")}) {
        EXPECT_FALSE(ParseFamilySetRecords::ParseDocument(text, records)) << text;
    }
    EXPECT_TRUE(records.empty());
    // With both lists missing, the requested face is still found by its own name.
    EXPECT_EQ(FontFallbackRules(u"/gone.xml", u"/gone.xml").GetChain(Face(u"Roboto"))->GetPrimaryFont()->GetID(),
              u"Roboto20A");
}

}
}
