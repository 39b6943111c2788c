/*
 * Turns a property document into a source by asking the registered factories in order and using
 * the first that accepts the text. XML is the one format registered; other text gives null, which
 * callers must handle.
 */
#include "settings/PropertySourceSelector.h"

#include "settings/PropertySourceXml.h"

namespace morvik::tilano {

const PropertySourceSelector& PropertySourceSelector::Instance() {
    static const auto& selector = *new PropertySourceSelector;
    return selector;
}

PropertySourceSelector::PropertySourceSelector() {
    m_factories.push_back(std::make_unique<PropertySourceFactory<PropertySourceXml>>());
}

Ref<IPropertySource> PropertySourceSelector::Select(std::string_view document) const {
    for (const auto& factory : m_factories) {
        if (factory->Accept(document)) {
            return factory->Create(document);
        }
    }
    return nullptr;
}

}
