/*
 * Turns saved content into bytes and back in memory, so that a test can write an object and read
 * it again without a file of its own.
 */
#include "testing/engine/Content.h"

namespace morvik::test {

std::string FileBytes(const tilano::Serializer& out) {
    const std::vector<std::byte> bytes = out.GetFileBytes();
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

std::string ContentBytes(const ContentWriter& write) {
    tilano::Serializer out;
    out.PushTag("Root");
    write(out);
    out.PopTag();
    return FileBytes(out);
}

Ref<tilano::Deserializer> ReadContent(std::string_view bytes) {
    const auto in = MakeRef<tilano::Deserializer>();
    // A refused load gives null, so a caller tests the pointer alone.
    return in->LoadCopy(bytes.data(), bytes.size()) ? in : nullptr;
}

Ref<tilano::Deserializer> MakeContent(const ContentWriter& write) {
    return ReadContent(ContentBytes(write));
}

}
