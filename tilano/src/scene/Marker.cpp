/*
 * Stores a list of timeline markers as one binary attribute and reads it back. Serialize builds
 * all the bytes in memory before writing the attribute, and Load walks the same layout with a
 * bounds-aware reader. A failure at any marker ends either direction with false.
 */
#include "scene/Marker.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"

#include "core/io/ByteReader.h"
#include "core/io/MemoryStream.h"

#include <algorithm>
#include <string>

// The attribute holds the count, then for each marker its start, its length, and its name as a count of UTF-16 units
// and those units.
namespace morvik::tilano {

namespace {

bool ReadMarker(ByteReader& in, Marker& marker) {
    marker.startFrame = in.Read<int32_t>();
    marker.length = in.Read<int32_t>();
    const auto units = in.Read<uint32_t>();
    // The unit count comes from the data, so it is checked against the bytes left before a string
    // of that size is allocated.
    if (!in.Fits(units, sizeof(char16_t))) {
        return false;
    }
    std::u16string name(units, u'\0');
    in.ReadArray(name.data(), units);
    marker.name = name;
    return true;
}

bool WriteMarker(Stream& out, const Marker& marker) {
    const auto units = static_cast<uint32_t>(marker.name.size());
    const uint32_t bytes = units * sizeof(char16_t);
    return WriteToStream(out, marker.startFrame) && WriteToStream(out, marker.length) && WriteToStream(out, units) &&
           out.Write(marker.name.Pointer(), bytes) == bytes;
}

}

// The end is the last frame covered, not the one after: start 10 with length 5 ends at 14. A zero
// or negative length counts as one frame. The 64-bit sum keeps a late start plus a long length
// from overflowing before the clamp.
int32_t Marker::EndFrame() const {
    const int64_t end = int64_t{startFrame} + std::max(length, 1) - 1;
    return static_cast<int32_t>(std::min<int64_t>(end, INT32_MAX));
}

void Marker::Emit(MemoryTracer* tracer) const {
    tracer->EmitAllocation(sizeof(Marker));
    tracer->EmitAllocation(name);
}

bool MarkerListProperty::Load(Deserializer& in) {
    const auto payload = in.ReadBytes("Value");
    if (!payload) {
        return false;
    }
    // The old markers go only once the attribute is found; a failure further on leaves those read
    // so far.
    m_markers.clear();
    ByteReader reader(*payload);
    for (auto left = reader.Read<uint32_t>(); left > 0; --left) {
        Marker marker;
        if (!ReadMarker(reader, marker) || !m_markers.push_back(std::move(marker))) {
            return false;
        }
    }
    m_markers.Trim();
    // Number reads report no failure themselves, so this catches one such as a missing count.
    return reader.Ok();
}

bool MarkerListProperty::Serialize(Serializer& out) {
    MemoryStream bytes;
    return WriteToStream(bytes, static_cast<uint32_t>(m_markers.size())) &&
           std::ranges::all_of(m_markers, [&](const Marker& marker) { return WriteMarker(bytes, marker); }) &&
           out.WriteAttribute("Value", bytes.GetBuffer(), bytes.GetLength());
}

// A source of another property class changes nothing and gives false.
bool MarkerListProperty::Clone(const IPropertySerialize& source) {
    const auto* other = dynamic_cast<const MarkerListProperty*>(&source);
    if (other) {
        m_markers = other->m_markers;
    }
    return other != nullptr;
}

void MarkerListProperty::Emit(MemoryTracer* tracer) {
    for (const Marker& marker : m_markers) {
        marker.Emit(tracer);
    }
}

}
