// Any bytes as settings, a style sheet, a layout, a list of font families and a localisation file.

#include "settings/Layout.h"
#include "settings/PropertySourceXml.h"
#include "settings/StyleSheet.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/ToolEngine.h"
#include "text/fallback/ParseFamilySetRecords.h"
#include "view/ResourceParser.h"

namespace morvik::tilano {
namespace {

// Goes through the text twice: as a property source, which is then changed, and as a document
// parsed for rewriting and printed back.
void ReadAsSettings(std::string_view text) {
    PropertySourceXml::ValidateFormat(text);
    const auto source = MakeRef<PropertySourceXml>(text);
    // The new value is built from the one just read, so "60" is written back as "600".
    source->SetProperty(u"MaxFPS", source->GetProperty(u"MaxFPS") + u"0");

    XmlDocument rewritten;
    rewritten.Parse(text, XmlDocument::Use::Rewrite);
    rewritten.Print();
}

void ReadAsStyleSheet(std::string_view text) {
    const auto sheet = MakeRef<StyleSheet>();
    sheet->ParseContent(text);
    // Each style is asked for one value of four different types: a colour, an integer, a float and
    // a flag.
    for (const Ref<Style>& style : sheet->GetStyles()) {
        Color color;
        int size = 0;
        float distance = 0;
        bool bold = false;
        style->GetValue(StyleHashValue::TextColor, color);
        style->GetValue(StyleHashValue::TextSize, size);
        style->GetValue(StyleHashValue::ShadowDistance, distance);
        style->GetValue(StyleHashValue::Bold, bold);
    }
}

void ReadAsLayout(std::string_view text) {
    XmlDocument xml;
    xml.Parse(text);
    // Made at the first call and kept for later inputs. The Ref itself is on the heap and nothing
    // deletes it, so the scene is not torn down at exit.
    static const auto& scene = *new Ref(test::MakeSmallScene());
    ValidateAndLoad(scene, xml.Top().Child("layout").Child("Timeline"));
}

void ReadAsFontFamilies(std::string_view text) {
    List<FamilySetRecord> families;
    ParseFamilySetRecords::ParseDocument(text, families);
}

void ReadAsLocalisation(std::string_view text) {
    const auto content = MakeRef<Buffer_Referenced<uint8_t>>();
    content->Copy(reinterpret_cast<const uint8_t*>(text.data()), text.size());
    fx::ResourceParser().Parse(content);
}

}
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace morvik;
    // Comes before the engine, so it is already in place when the first call builds that, and it
    // lasts until the readers are done.
    const test::CapturedTraces quiet;
    // One engine serves the whole process, since the static is set once and nothing deletes it.
    [[maybe_unused]] static const auto* const engine = new test::ToolEngine;
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    tilano::ReadAsSettings(text);
    tilano::ReadAsStyleSheet(text);
    tilano::ReadAsLayout(text);
    tilano::ReadAsFontFamilies(text);
    tilano::ReadAsLocalisation(text);
    // To libFuzzer, 0 means that the input may join the corpus.
    return 0;
}
