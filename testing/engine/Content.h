#pragma once

#include "content/Deserializer.h"
#include "content/Serializer.h"

#include <functional>
#include <string>

namespace morvik::test {

using ContentWriter = std::function<void(tilano::Serializer&)>;

// What the writer would save.
std::string FileBytes(const tilano::Serializer& out);

// The bytes of a content file whose element "Root" holds what `write` writes.
std::string ContentBytes(const ContentWriter& write);

// A reader of a copy of these bytes, standing in the root; null when it refuses them.
Ref<tilano::Deserializer> ReadContent(std::string_view bytes);

// Both in one:
//     const auto in = MakeContent([&](Serializer& out) { texture.Save(out); });
//     in->PushNode("Type");
Ref<tilano::Deserializer> MakeContent(const ContentWriter& write);

// Writes one property with a plain value, as a property list does.
template <typename T>
bool WriteProperty(tilano::Serializer& out, tilano::Tag name, const T& value) {
    return out.WriteElement("Property", [&] { return out.Write("Name", name.Hash()) && out.Write("Value", value); });
}

}
