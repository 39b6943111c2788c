/*
 * Compares, saves and loads a uniform array block, adding the program type and the number of
 * elements to what its base class handles.
 */
#include "material/blocks/VariableBlocks.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

bool MaterialUniformArray::operator==(const MaterialBlock& other) const {
    if (!MaterialBlock::operator==(other)) {
        return false;
    }
    // The base comparison has found both to be of the same serialized type, which this cast
    // depends on.
    const auto& array = static_cast<const MaterialUniformArray&>(other);
    return ProgramType == array.ProgramType && ElementCount == array.ElementCount;
}

bool MaterialUniformArray::Save(Serializer& out) const {
    return MaterialBlock::Save(out) && out.Write("ProgramType", ProgramType) && out.Write("ElementCount", ElementCount);
}

bool MaterialUniformArray::Load(Deserializer& in) {
    // No driver has room for more, but one may take gigabytes to find that out.
    constexpr uint32_t kMostElements = 16384;
    if (!MaterialBlock::Load(in) || !in.Read("ProgramType", ProgramType) || !in.Read("ElementCount", ElementCount)) {
        return false;
    }
    // 16384 elements still load, 16385 do not. Both members hold the stored values by then, so a
    // failed load does not leave the block as it was.
    if (ElementCount > kMostElements) {
        Debug::Trace(TraceLevel::Error, "[Material] An array of %u elements does not fit a shader\n", ElementCount);
        return false;
    }
    return true;
}

}
