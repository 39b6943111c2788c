#pragma once

#include "content/XmlDocument.h"
#include "core/containers/List.h"
#include "core/memory/Buffer.h"
#include "core/memory/Ref.h"
#include "core/text/StringEncoded.h"

namespace morvik::fx {

// The strings of one localisation file, whose ids run from 1 without a gap. One thread at a time.
//
//     <resources><string name="1">Play</string><string name="2">Stop</string></resources>
class ResourceParser {
public:
    // The text is UTF-8. One that is well formed and not valid leaves the parser without strings.
    bool Parse(const Ref<Buffer_Referenced<uint8_t>>& content);
    bool GetValueByID(uint32_t id, String& value) const;

private:
    List<String> m_values;
};

// Checks that a document has the form of a localisation file, and traces the first place where it has not.
class ResourceParserValidator {
public:
    bool validate(const tilano::XmlDocument& document);
    // Of the last valid document.
    uint32_t GetResourceCount() const { return m_resourceCount; }

private:
    uint32_t m_resourceCount = 0;
};

}
