/*
 * Turns an XML document of numbered strings into a list that is looked up by id. Parse lets the
 * validator go over the whole document before it stores any string. As the validator insists that
 * the ids count up from 1 in document order, the position in the list can stand for the id, and
 * GetValueByID needs no map. Failures are traced at debug level and reported as false.
 */
#include "view/ResourceParser.h"

#include "core/diagnostics/Trace.h"
#include "core/text/Numbers.h"

#include <climits>

namespace morvik::fx {

using tilano::XmlDocument;
using tilano::XmlElement;

namespace {

XmlElement RootOf(const XmlDocument& document) {
    const auto topLevel = document.Top().Children();
    return topLevel.empty() ? XmlElement() : topLevel.front();
}

// Returns false in the caller's stead, so that a failed check is traced and left in one statement.
template <class... Args>
bool Reject(const char* format, const Args&... arguments) {
    Debug::Trace(TraceLevel::Debug, format, arguments...);
    return false;
}

bool IsStringWithId(const XmlElement& element, int expectedId) {
    if (element.Name() != "string") {
        return Reject("[Localization] ResourceParser::validate error : \"%s\" is illegal name of node\n",
                      std::string(element.Name()));
    }
    const auto name = element.Attribute("name");
    if (!name) {
        return Reject(
            "[Localization] ResourceParser::validate error : Node[%d] has no attribute \"name\" or first "
            "attribute not \"name\"\n",
            expectedId);
    }
    const int id = ParseInteger(*name);
    if (id <= 0 || id == INT_MAX) {
        return Reject("[Localization] ResourceParser::validate error : Node[%d] has an invalid String ID\n",
                      expectedId);
    }
    // The second element must have the id 2: with name="3" it is refused here, as a gap or a
    // changed order would shift the later strings.
    if (id != expectedId) {
        return Reject(
            "[Localization] ResourceParser::validate error : Node[%d] ID value error. Expect : %d, Actual : %d\n",
            expectedId, expectedId, id);
    }
    return true;
}

}

bool ResourceParserValidator::validate(const XmlDocument& document) {
    const XmlElement root = RootOf(document);
    if (root.Name() != "resources") {
        return Reject("[Localization] ResourceParser::validate error : \"%s\" is illegal name of root node\n",
                      std::string(root.Name()));
    }
    int count = 0;
    for (const XmlElement& element : root.Children()) {
        // Counted up before the check, so the first element is held against 1. A root without
        // children is valid and counts 0.
        if (!IsStringWithId(element, ++count)) {
            return false;
        }
    }
    // Set only on success; a refused document leaves the earlier count.
    m_resourceCount = count;
    return true;
}

bool ResourceParser::Parse(const Ref<Buffer_Referenced<uint8_t>>& content) {
    if (!content || !content->Pointer()) {
        return Reject("[Localization] ResourceParser::Parser invalidate content buffer\n");
    }
    XmlDocument document;
    if (!document.Parse({reinterpret_cast<const char*>(content->Pointer()), content->Length()})) {
        return Reject("[Localization] ResourceParser::Parser : Not well formed XML\n");
    }
    // The returns above keep the strings of an earlier Parse; from here on they are gone.
    m_values.clear();
    ResourceParserValidator validator;
    if (!validator.validate(document)) {
        return false;
    }
    m_values.reserve(validator.GetResourceCount());
    for (const XmlElement& element : RootOf(document).Children()) {
        m_values.push_back(std::string(element.Text()));
    }
    return true;
}

bool ResourceParser::GetValueByID(uint32_t id, String& value) const {
    // With two strings, id 2 reads m_values[1], while 0 and 3 are refused and leave the value
    // untouched.
    if (id < 1 || id > m_values.size()) {
        return Reject("[Localization] ResourceParser::GetValueByID illegal ID %d, accept ID [1 - %d]\n", id,
                      m_values.size());
    }
    value = m_values[id - 1];
    return true;
}

}
