#pragma once

#include "scene/Node.h"

// Searching a tree. The search visitors are filters, each of which hands the nodes that pass it to the next.
namespace morvik::tilano {

template <class T>
class SearchTypesVisitor final : public NodeVisitor {
public:
    explicit SearchTypesVisitor(NodeVisitor& next) : m_next(next) {}

    using NodeVisitor::Apply;
    void Apply(Node* node) override {
        if (tilano_cast<T>(node)) {
            m_next.Apply(node);
        }
    }

private:
    NodeVisitor& m_next;
};

// Passes the nodes in which the property has the value.
template <class Value, PrimitiveProperty<Value> Node::* property>
class SearchPropertyVisitor final : public NodeVisitor {
public:
    SearchPropertyVisitor(Value value, NodeVisitor& next) : m_value(std::move(value)), m_next(next) {}

    using NodeVisitor::Apply;
    void Apply(Node* node) override {
        if ((node->*property).Value() == m_value) {
            m_next.Apply(node);
        }
    }

private:
    Value m_value;
    NodeVisitor& m_next;
};

using SearchNameVisitor = SearchPropertyVisitor<String, &Node::Name>;
using SearchGuidVisitor = SearchPropertyVisitor<Guid, &Node::Guid>;

// Passes the nodes whose name begins with the prefix. Case counts.
class SearchPrefixVisitor final : public NodeVisitor {
public:
    SearchPrefixVisitor(String prefix, NodeVisitor& next) : m_prefix(std::move(prefix)), m_next(next) {}

    using NodeVisitor::Apply;
    void Apply(Node* node) override {
        if (node->Name.Value().BeginsWith(m_prefix)) {
            m_next.Apply(node);
        }
    }

private:
    String m_prefix;
    NodeVisitor& m_next;
};

// Keeps the first node that reaches it.
class FirstNodeVisitor final : public NodeVisitor {
public:
    using NodeVisitor::Apply;
    void Apply(Node* node) override {
        if (!m_first) {
            m_first = node;
        }
    }

    const Ref<Node>& GetNode() const { return m_first; }

private:
    Ref<Node> m_first;
};

// The first T that passes the filter, among `root`, which may be null, and all below it.
template <class T, class Filter, class Value>
Ref<T> FindNodeWith(Node* root, const Value& value) {
    FirstNodeVisitor first;
    Filter filter(value, first);
    SearchTypesVisitor<T> ofType(filter);
    if (root) {
        root->Accept(ofType);
    }
    return tilano_cast<T>(first.GetNode());
}

template <class T>
Ref<T> FindNode(Node* root, const String& name) {
    return FindNodeWith<T, SearchNameVisitor>(root, name);
}

template <class T>
Ref<T> FindNode(Node* root, const Guid& guid) {
    return FindNodeWith<T, SearchGuidVisitor>(root, guid);
}

template <class T>
Ref<T> FindNodeByPrefix(Node* root, const String& prefix) {
    return FindNodeWith<T, SearchPrefixVisitor>(root, prefix);
}

}
