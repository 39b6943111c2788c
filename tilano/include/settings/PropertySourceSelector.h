#pragma once

#include "core/memory/Ref.h"
#include "settings/IPropertySource.h"

#include <string_view>
#include <vector>

namespace morvik::tilano {

// Makes the sources of one file format.
class IPropertySourceFactory {
public:
    virtual ~IPropertySourceFactory() = default;
    virtual bool Accept(std::string_view document) const = 0;
    virtual Ref<IPropertySource> Create(std::string_view document) const = 0;
};

template <typename Source>
class PropertySourceFactory final : public IPropertySourceFactory {
public:
    bool Accept(std::string_view document) const override { return Source::ValidateFormat(document); }
    Ref<IPropertySource> Create(std::string_view document) const override { return MakeRef<Source>(document); }
};

// Knows the formats that settings may have.
class PropertySourceSelector {
public:
    static const PropertySourceSelector& Instance();

    // The source that the first factory to accept the document makes of it; null when none does.
    Ref<IPropertySource> Select(std::string_view document) const;

private:
    PropertySourceSelector();

    std::vector<std::unique_ptr<IPropertySourceFactory>> m_factories;
};

}
