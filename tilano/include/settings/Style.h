#pragma once

#include "core/memory/Ref.h"
#include "settings/StyleRule.h"

#include <map>

namespace morvik::tilano {

// A named set of rules; those it lacks come from its parent. Filled while its sheet is parsed, only read afterwards.
class Style : public Referenced {
public:
    enum class Type { Default, Text, ColorOverlay };

    // The type's name is "default", "text" or "coloroverlay"; any other counts as the first.
    Style(const String& name, const Ref<Style>& parent, const String& typeName);
    Style(const Style&) = default;
    ~Style() override;

    const String& GetName() const { return m_name; }
    uint32_t GetId() const { return m_name.Hash(); }
    Type GetType() const { return m_type; }

    // Of two rules with one id the first holds.
    virtual void SetValue(uint32_t id, const String& text);

    // For bool, int, float and Color. False, with the value left alone, when there is no rule or it is no T.
    template <typename T>
    bool GetValue(uint32_t id, T& value) const {
        const StyleRule* rule = FindRule(id);
        return rule && rule->GetValue(value);
    }

private:
    const StyleRule* FindRule(uint32_t id) const;

    std::map<uint32_t, StyleRule> m_rules;
    String m_name;
    Ref<Style> m_parent;
    Type m_type;
};

// The ancestor of all styles, and the answer for every id that no sheet defines. It cannot be changed.
class DefaultStyle final : public Style {
public:
    static Ref<Style> Instance();

    void SetValue(uint32_t, const String&) override {}

private:
    DefaultStyle();
};

}
