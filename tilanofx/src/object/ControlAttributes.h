#pragma once

#include "core/containers/Map.h"
#include "core/diagnostics/MemoryTracer.h"
#include "core/text/StringEncoded.h"

#include <optional>

namespace morvik::fx {

// What a scene file says about a control, in the order of the file. Case counts in the keys, and of two equal keys
// the first.
using ControlAttributes = Map<String, String>;

// The keys that any control may have. Those of one type of control are named in its class.
namespace attributes {
inline constexpr String kControlName = u"Control Name";
inline constexpr String kControlTypeId = u"ControlTypeId";
}

// Read as C reads it, "0x" and a leading "0" included; text that is no number gives 0. Nothing for an absent key.
inline std::optional<int> FindInteger(const ControlAttributes& attributes, const String& key) {
    const String* text = attributes.Find(key);
    return text ? std::optional(text->ToInteger(/*base=*/0)) : std::nullopt;
}

inline std::optional<RealFloat> FindReal(const ControlAttributes& attributes, const String& key) {
    const String* text = attributes.Find(key);
    return text ? std::optional<RealFloat>(text->ToReal()) : std::nullopt;
}

inline void EmitAttributes(const ControlAttributes& attributes, tilano::MemoryTracer& tracer) {
    for (const auto& [key, value] : attributes) {
        tracer.EmitAllocation(key, tilano::MemoryType::Control);
        tracer.EmitAllocation(value, tilano::MemoryType::Control);
    }
}

}
