/*
 * Converts a rule's text to the requested type. Bool and Color refuse text of the wrong form and
 * leave the output untouched, while the numeric overloads always report success.
 */
#include "settings/StyleRule.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

bool StyleRule::GetValue(bool& value) const {
    if (m_text != u"true" && m_text != u"false") {
        return Refuse();
    }
    value = m_text == u"true";
    return true;
}

bool StyleRule::GetValue(int& value) const {
    value = m_text.ToInteger(/*base=*/0);
    return true;
}

bool StyleRule::GetValue(float& value) const {
    value = m_text.ToReal();
    return true;
}

bool StyleRule::GetValue(Color& value) const {
    if (m_text.size() != std::string_view("#RRGGBB").size() || m_text[0] != u'#') {
        return Refuse();
    }
    const int rgb = m_text.SubAfter(1).ToInteger(/*base=*/16);
    // Dividing by 256 keeps a full channel just below 1: "#FF8000" gives 0.99609375, 0.5 and 0.
    const auto channel = [rgb](int shift) { return static_cast<float>((rgb >> shift) & 0xFF) / 256; };
    value = {channel(16), channel(8), channel(0), 1};
    return true;
}

bool StyleRule::Refuse() const {
    Debug::Trace(TraceLevel::Debug, "StyleRule Convert %s failure\n", m_text);
    return false;
}

}
