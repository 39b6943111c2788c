#include "material/blocks/VariableBlocks.h"

namespace morvik::tilano {

bool MaterialUniformArray::operator==(const MaterialBlock& other) const {
    if (!MaterialBlock::operator==(other)) {
        return false;
    }
    const auto& array = static_cast<const MaterialUniformArray&>(other);
    return ProgramType == array.ProgramType && ElementCount == array.ElementCount;
}

bool MaterialUniformArray::Save(Serializer& out) const {
    return MaterialBlock::Save(out) && out.Write("ProgramType", ProgramType) && out.Write("ElementCount", ElementCount);
}

bool MaterialUniformArray::Load(Deserializer& in) {
    return MaterialBlock::Load(in) && in.Read("ProgramType", ProgramType) && in.Read("ElementCount", ElementCount);
}

}
