#pragma once

#include "scene/properties/PrimitiveProperty.h"

#include <optional>

namespace morvik::tilano {

// A whole file inside a content file. Loading copies nothing: the value is a view, and the content file is kept.
class EmbeddedFileProperty : public BinaryProperty {
public:
    using BinaryProperty::operator=;

    bool Load(Deserializer& in) override;
    bool Clone(const IPropertySerialize& source) override;

    // Null until it is loaded.
    const Ref<Deserializer>& GetContentFile() const { return m_contentFile; }
    // Where the value begins in that file; nothing when it does not lie in it.
    std::optional<int64_t> GetOffset() const;

private:
    Ref<Deserializer> m_contentFile;
};

}
