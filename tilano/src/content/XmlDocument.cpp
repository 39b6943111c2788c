#include "content/XmlDocument.h"

#include "core/diagnostics/Trace.h"

// Small blocks, so that the parser comes to AllocateWhileParsing every few dozen nodes.
#define RAPIDXML_STATIC_POOL_SIZE 4096
#define RAPIDXML_DYNAMIC_POOL_SIZE 4096
#include <rapidxml/rapidxml.hpp>
#include <rapidxml/rapidxml_print.hpp>

#include <algorithm>
#include <cstdint>
#include <iterator>

namespace morvik::tilano {

namespace {

// Where the stack stood when this thread's parse began; 0 outside a parse.
thread_local uintptr_t s_stackAtParse = 0;

uintptr_t StackPosition() {
    return reinterpret_cast<uintptr_t>(__builtin_frame_address(0));
}

// The parser recurses for every open element and has no limit of its own. Its allocator is the only code of ours
// that it calls on the way down, so this is where it is stopped before the stack runs out.
void* AllocateWhileParsing(size_t size) {
    constexpr uintptr_t kStackAllowance = uintptr_t{256} * 1024;
    if (s_stackAtParse != 0 && s_stackAtParse - StackPosition() > kStackAllowance) {
        throw rapidxml::parse_error("nested too deeply", nullptr);
    }
    return ::operator new(size);
}

void Free(void* block) {
    ::operator delete(block);
}

bool MayBeginName(char c) {
    const bool beyondAscii = static_cast<unsigned char>(c) >= 0x80;
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == ':' || beyondAscii;
}

bool MayContinueName(char c) {
    return MayBeginName(c) || (c >= '0' && c <= '9') || c == '-' || c == '.';
}

}

std::string_view XmlElement::Name() const {
    return m_node ? std::string_view(m_node->name(), m_node->name_size()) : std::string_view();
}

std::string_view XmlElement::Text() const {
    return m_node ? std::string_view(m_node->value(), m_node->value_size()) : std::string_view();
}

std::optional<std::string_view> XmlElement::Attribute(std::string_view name) const {
    const auto* attribute = m_node && !name.empty() ? m_node->first_attribute(name.data(), name.size()) : nullptr;
    if (!attribute) {
        return std::nullopt;
    }
    return std::string_view(attribute->value(), attribute->value_size());
}

XmlElement XmlElement::Child(std::string_view name) const {
    const std::vector<XmlElement> children = Children();
    const auto child = std::ranges::find(children, name, &XmlElement::Name);
    return child == children.end() ? XmlElement() : *child;
}

std::vector<XmlElement> XmlElement::Children() const {
    std::vector<XmlElement> children;
    for (auto* node = m_node ? m_node->first_node() : nullptr; node; node = node->next_sibling()) {
        if (node->type() == rapidxml::node_element) {
            children.push_back(XmlElement(node));
        }
    }
    return children;
}

XmlDocument::XmlDocument() : m_document(std::make_unique<rapidxml::xml_document<char>>()) {
    m_document->set_allocator(AllocateWhileParsing, Free);
}

XmlDocument::~XmlDocument() = default;

bool XmlDocument::Parse(std::string_view text, Use use) {
    m_document->clear();
    m_text = text;
    bool isWellFormed = true;
    s_stackAtParse = StackPosition();
    try {
        if (use == Use::Rewrite) {
            m_document->parse<rapidxml::parse_declaration_node>(m_text.data());
        } else {
            m_document->parse<rapidxml::parse_default>(m_text.data());
        }
    } catch (const rapidxml::parse_error&) {
        Debug::Trace(TraceLevel::Debug, "[Localization] rapidxml::parse_error_handler : Not well formed XML\n");
        m_document->clear();
        isWellFormed = false;
    }
    s_stackAtParse = 0;
    GatherText(*m_document);
    return isWellFormed;
}

// The parser makes a node of each run of text, and the first that is not CDATA the element's value. Nodes would be
// printed in place of a value that is set later.
void XmlDocument::GatherText(rapidxml::xml_node<char>& element) {
    std::string text;
    for (auto *node = element.first_node(), *next = node; node; node = next) {
        next = node->next_sibling();
        if (node->type() == rapidxml::node_data || node->type() == rapidxml::node_cdata) {
            text.append(node->value(), node->value_size());
            element.remove_node(node);
        } else if (node->type() == rapidxml::node_element) {
            GatherText(*node);
        }
    }
    if (text != std::string_view(element.value(), element.value_size())) {
        element.value(Keep(text), text.size());
    }
}

XmlElement XmlDocument::Top() const {
    return XmlElement(m_document.get());
}

bool XmlDocument::IsName(std::string_view name) {
    return !name.empty() && MayBeginName(name.front()) && std::ranges::all_of(name, MayContinueName);
}

void XmlDocument::SetText(XmlElement element, std::string_view text) {
    element.m_node->value(Keep(text), text.size());
}

void XmlDocument::PrependElement(XmlElement parent, std::string_view name, std::string_view text) {
    parent.m_node->prepend_node(NewElement(name, text));
}

void XmlDocument::AppendElement(XmlElement parent, std::string_view name, std::string_view text) {
    parent.m_node->append_node(NewElement(name, text));
}

std::string XmlDocument::Print() const {
    std::string text;
    rapidxml::print(std::back_inserter(text), *m_document);
    return text;
}

rapidxml::xml_node<char>* XmlDocument::NewElement(std::string_view name, std::string_view text) {
    return m_document->allocate_node(rapidxml::node_element, Keep(name), Keep(text), name.size(), text.size());
}

// A copy in the document's pool, which lives as long as the nodes that point to it.
const char* XmlDocument::Keep(std::string_view text) {
    return text.empty() ? "" : m_document->allocate_string(text.data(), text.size());
}

}
