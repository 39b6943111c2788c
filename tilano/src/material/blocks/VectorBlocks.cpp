/*
 * Names the ports of vector blocks by their width, and describes, compares, saves and loads a
 * swizzler. Channels beyond the swizzler's size take no part in this.
 */
#include "material/blocks/VectorBlocks.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"

#include <algorithm>

namespace morvik::tilano {
namespace {

// Save and Load index this table up to GetSize(), so a swizzler can have at most four channels.
constexpr Tag kChannelTags[] = {"Channel0", "Channel1", "Channel2", "Channel3"};

}

std::string VectorPortName(size_t components, std::string_view ending) {
    // With the ending "_In", a width of 3 gives "Vector3_In" and a width of 1 gives "Real_In".
    return (components == 1 ? "Real" : "Vector" + std::to_string(components)).append(ending);
}

String MaterialSwizzler::GetDescription() const {
    return Format(u"swizzler%d", GetSize());
}

bool MaterialSwizzler::operator==(const MaterialBlock& other) const {
    return MaterialBlock::operator==(other) && std::equal(Channels.begin(), Channels.begin() + GetSize(),
                                                          static_cast<const MaterialSwizzler&>(other).Channels.begin());
}

bool MaterialSwizzler::Save(Serializer& out) const {
    bool written = MaterialBlock::Save(out);
    for (size_t i = 0; written && i < GetSize(); ++i) {
        written = out.Write(kChannelTags[i], Channels[i]);
    }
    return written;
}

bool MaterialSwizzler::Load(Deserializer& in) {
    bool read = MaterialBlock::Load(in);
    // The first channel that fails to read ends the loop, and those read before it stay changed.
    for (size_t i = 0; read && i < GetSize(); ++i) {
        read = in.Read(kChannelTags[i], Channels[i]);
    }
    return read;
}

}
