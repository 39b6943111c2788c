// Any bytes as settings, as a style sheet and as a layout.

#include "settings/Layout.h"
#include "settings/PropertySourceXml.h"
#include "settings/StyleSheet.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/ToolEngine.h"

namespace morvik::tilano {
namespace {

void ReadAsSettings(std::string_view text) {
    PropertySourceXml::ValidateFormat(text);
    const auto source = MakeRef<PropertySourceXml>(text);
    source->SetProperty(u"MaxFPS", source->GetProperty(u"MaxFPS") + u"0");

    XmlDocument rewritten;
    rewritten.Parse(text, XmlDocument::Use::Rewrite);
    rewritten.Print();
}

void ReadAsStyleSheet(std::string_view text) {
    const auto sheet = MakeRef<StyleSheet>();
    sheet->ParseContent(text);
    for (const Ref<Style>& style : sheet->GetStyles()) {
        Color color;
        int size = 0;
        style->GetValue(StyleHashValue::TextColor, color);
        style->GetValue(StyleHashValue::TextSize, size);
    }
}

void ReadAsLayout(std::string_view text) {
    XmlDocument xml;
    xml.Parse(text);
    ValidateAndLoad(test::MakeSmallScene(), xml.Top().Child("layout").Child("Timeline"));
}

}
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace morvik;
    const test::CapturedTraces quiet;
    [[maybe_unused]] static const auto* const engine = new test::ToolEngine;
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    tilano::ReadAsSettings(text);
    tilano::ReadAsStyleSheet(text);
    tilano::ReadAsLayout(text);
    return 0;
}
