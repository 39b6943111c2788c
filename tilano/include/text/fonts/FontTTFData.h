#pragma once

#include "content/Asset.h"
#include "content/Library.h"

namespace morvik::tilano {

// A font file inside the content. Fonts name it by their FullFaceName.
class FontTTFData final : public Asset<String> {
public:
    FontTTFData() : Asset("FontTTFData") { m_properties.Register("Data", &Data); }

    BinaryProperty Data;
};

class FontTTFLibrary final : public Library<FontTTFData, String> {
public:
    FontTTFLibrary() : Library("FontTTFLibrary") {}
};

}
