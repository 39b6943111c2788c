#pragma once

#include "core/math/Color.h"
#include "core/text/NameHash.h"
#include "core/text/StringEncoded.h"

namespace morvik::tilano {

// The ids of the rules that the engine reads.
struct StyleHashValue {
    static constexpr uint32_t TextSize = NameHash("textSize");
    static constexpr uint32_t TextColor = NameHash("textColor");
    static constexpr uint32_t Bold = NameHash("bold");
    static constexpr uint32_t Italic = NameHash("italic");
    static constexpr uint32_t Shadow = NameHash("shadow");
    static constexpr uint32_t ShadowDx = NameHash("shadowDx");
    static constexpr uint32_t ShadowDy = NameHash("shadowDy");
    static constexpr uint32_t ShadowDistance = NameHash("shadowRadius");
    static constexpr uint32_t ShadowColor = NameHash("shadowColor");
    static constexpr uint32_t HorzAlignment = NameHash("horzAlignment");
    static constexpr uint32_t VertAlignment = NameHash("vertAlignment");
    static constexpr uint32_t Multiline = NameHash("multiline");
    static constexpr uint32_t Color = NameHash("color");
};

// The text of one rule of a style, read as whatever type is asked for. A failure leaves the value alone.
class StyleRule {
public:
    explicit StyleRule(const String& text) : m_text(text) {}

    bool GetValue(bool& value) const;  // exactly "true" or "false"
    bool GetValue(int& value) const;   // with C's prefixes for other bases; 0 without digits
    bool GetValue(float& value) const;
    bool GetValue(Color& value) const;  // "#RRGGBB", in 256ths

private:
    bool Refuse() const;

    String m_text;
};

}
