#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace rapidxml {
template <class Ch>
class xml_node;
template <class Ch>
class xml_document;
}

namespace morvik::tilano {

// An element of a document, or none; asking none gives empty answers. Texts are UTF-8, names case-sensitive.
// The element and its texts are valid until its document parses again or ends.
class XmlElement {
public:
    XmlElement() = default;

    explicit operator bool() const { return m_node != nullptr; }

    std::string_view Name() const;

    // All of the text that lies directly in it, with entities resolved, and with what is in CDATA.
    std::string_view Text() const;

    std::optional<std::string_view> Attribute(std::string_view name) const;

    // The first child element of that name.
    XmlElement Child(std::string_view name) const;
    std::vector<XmlElement> Children() const;

private:
    friend class XmlDocument;
    explicit XmlElement(rapidxml::xml_node<char>* node) : m_node(node) {}

    rapidxml::xml_node<char>* m_node = nullptr;
};

// All XML is read and written through this. It keeps its own copy of the text. One thread at a time.
class XmlDocument {
public:
    enum class Use {
        Read,
        Rewrite,  // keeps the declaration, and lets the text of elements be changed
    };

    XmlDocument();
    ~XmlDocument();

    // Reads up to the first zero byte. A text that is not well formed, or nests absurdly deep, is traced,
    // leaves the document empty and gives false.
    bool Parse(std::string_view text, Use use = Use::Read);

    // Has the top-level elements for its children.
    XmlElement Top() const;

    // Whether an element may have this name. Names, unlike texts, are not escaped when they are printed.
    static bool IsName(std::string_view name);

    void SetText(XmlElement element, std::string_view text);
    void PrependElement(XmlElement parent, std::string_view name, std::string_view text);
    void AppendElement(XmlElement parent, std::string_view name, std::string_view text);

    // The whole document, indented.
    std::string Print() const;

private:
    void GatherText(rapidxml::xml_node<char>& element);
    rapidxml::xml_node<char>* NewElement(std::string_view name, std::string_view text);
    const char* Keep(std::string_view text);

    std::string m_text;  // parsed in place
    std::unique_ptr<rapidxml::xml_document<char>> m_document;
};

}
