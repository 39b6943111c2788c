/*
 * Stores a collection of property ids as a 32-bit count followed by the ids, and reads them back
 * in the same order.
 */
#include "scene/properties/PropertyOverrideCollection.h"

#include "core/io/MemoryStream.h"

#include <algorithm>

namespace morvik::tilano {

bool PropertyOverrideCollection::Save(MemoryStream& stream, Node*) {
    return WriteToStream(stream, static_cast<uint32_t>(m_ids.size())) &&
           std::ranges::all_of(m_ids, [&](uint32_t id) { return WriteToStream(stream, id); });
}

bool PropertyOverrideCollection::Load(MemoryStream& stream, Node*) {
    const auto read = [&](uint32_t& value) { return stream.Read(&value, sizeof value) == sizeof value; };
    uint32_t count = 0;
    if (!read(count)) {
        return false;
    }
    // Ids join those already present. A stream that ends early gives false, and the ids added up
    // to then stay.
    for (uint32_t id = 0; count > 0; --count) {
        if (!read(id) || !Add(id)) {
            return false;
        }
    }
    return true;
}

}
