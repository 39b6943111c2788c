#include "drawables/ninepatch/NinePatchInfo.h"

#include "core/diagnostics/Trace.h"
#include "core/math/SaturatingCast.h"
#include "core/text/NameHash.h"

namespace morvik::tilano {

NinePatchInfo::NinePatchInfo() : Asset("NinePatchInfo") {
    RegisterNinePatchProperties();
}

NinePatchInfo::NinePatchInfo(const NinePatchInfo& other) : NinePatchInfo() {
    m_properties.CopyValues(other.m_properties);
    ID = 0;
}

void NinePatchInfo::RegisterNinePatchProperties() {
    m_properties.Register("NinePatchPairX", &NinePatchPairX);
    m_properties.Register("NintPatchPairY", &NinePatchPairY);  // as files spell it
    m_properties.Register("ContentMargin", &ContentMargin);
}

uint32_t NinePatchInfo::GetHash() const {
    NameHasher hasher;
    const auto addWord = [&](uint32_t word) {
        for (size_t byte = 0; byte < sizeof word; ++byte) {
            hasher.Add(static_cast<int8_t>(word >> (8 * byte)));
        }
    };
    for (const auto* spans : {&NinePatchPairX, &NinePatchPairY}) {
        for (const auto& [start, length] : spans->Value()) {
            addWord(start);
            addWord(length);
        }
    }
    const RectangleF& margin = ContentMargin.Value();
    for (const RealFloat side : {margin.left, margin.top, margin.right, margin.bottom}) {
        addWord(SaturatingCast<uint32_t>(side));
    }
    return hasher.Value();
}

bool NinePatchInfo::Load(Deserializer& in) {
    if (!Asset::Load(in)) {
        Debug::Trace(TraceLevel::Error, "NinePatchInfo::Load(): Property list load failure.\n");
        return false;
    }
    return true;
}

}
