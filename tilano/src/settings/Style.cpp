/*
 * Holds style rules by numeric id and resolves a lookup by climbing from a style through its
 * parents, so the nearest definition wins. DefaultStyle is a parentless root with stock values.
 */
#include "settings/Style.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

namespace {

Style::Type TypeNamed(const String& name) {
    if (name == u"text") {
        return Style::Type::Text;
    }
    return name == u"coloroverlay" ? Style::Type::ColorOverlay : Style::Type::Default;
}

}

Style::Style(const String& name, const Ref<Style>& parent, const String& typeName)
    : m_name(name), m_parent(parent), m_type(TypeNamed(typeName)) {}

// A sheet decides how long a line of ancestors is, so they are let go in a loop and not by recursion.
Style::~Style() {
    while (m_parent && m_parent->IsUniquelyReferenced()) {
        // Moving the grandparent up leaves the dying parent with no chain of its own to release.
        // The loop ends at the first ancestor that someone else still holds.
        m_parent = std::move(m_parent->m_parent);
    }
}

void Style::SetValue(uint32_t id, const String& text) {
    // The first text set for an id stays; try_emplace ignores later ones.
    m_rules.try_emplace(id, text);
}

const StyleRule* Style::FindRule(uint32_t id) const {
    for (const Style* style = this; style; style = style->m_parent) {
        if (const auto rule = style->m_rules.find(id); rule != style->m_rules.end()) {
            return &rule->second;
        }
    }
    Debug::Trace(TraceLevel::Debug, "[Style Sheet] Style::GetValue couldn't find rule id %d\n", id);
    return nullptr;
}

Ref<Style> DefaultStyle::Instance() {
    // This reference is never released, so the loop in ~Style always stops at the root.
    static const auto& style = *new Ref<Style>(new DefaultStyle);
    return style;
}

DefaultStyle::DefaultStyle() : Style(u"RootStyle", nullptr, u"default") {
    const std::pair<uint32_t, String> rules[] = {
        {StyleHashValue::TextSize, u"64"},         {StyleHashValue::TextColor, u"#FF0000"},
        {StyleHashValue::Bold, u"false"},          {StyleHashValue::Italic, u"false"},
        {StyleHashValue::Shadow, u"false"},        {StyleHashValue::ShadowDx, u"-1"},
        {StyleHashValue::ShadowDy, u"-1"},         {StyleHashValue::ShadowDistance, u"1"},
        {StyleHashValue::ShadowColor, u"#000000"}, {StyleHashValue::HorzAlignment, u"left"},
        {StyleHashValue::VertAlignment, u"top"},   {StyleHashValue::Multiline, u"false"},
        {StyleHashValue::Color, u"#FFFFFF"},
    };
    for (const auto& [id, text] : rules) {
        Style::SetValue(id, text);
    }
}

}
