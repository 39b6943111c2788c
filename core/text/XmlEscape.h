#pragma once

#include "core/text/StringEncoded.h"

namespace morvik {

// The text as it may stand inside an XML attribute's double quotes, or between two tags.
inline String EscapeXml(const String& text) {
    return text.Replace(u"&", u"&amp;").Replace(u"<", u"&lt;").Replace(u">", u"&gt;").Replace(u"\"", u"&quot;");
}

}
