/*
 * Reads a binary property from a stream and can tell where its bytes lie within that stream's
 * file. Load notes the stream, Clone passes it on, and GetOffset compares the addresses of the two
 * blocks.
 */
#include "media/EmbeddedFileProperty.h"

#include <functional>

namespace morvik::tilano {

bool EmbeddedFileProperty::Load(Deserializer& in) {
    const auto bytes = in.ReadBytes("Value");
    if (!bytes) {
        return false;
    }
    Set(Binary(bytes->data(), bytes->size()));
    m_contentFile = &in;
    return true;
}

bool EmbeddedFileProperty::Clone(const IPropertySerialize& source) {
    if (const auto* other = dynamic_cast<const EmbeddedFileProperty*>(&source)) {
        m_contentFile = other->m_contentFile;
    }
    return BinaryProperty::Clone(source);
}

std::optional<int64_t> EmbeddedFileProperty::GetOffset() const {
    if (!m_contentFile || Value().empty()) {
        return std::nullopt;
    }
    const auto file = m_contentFile->GetFileBytes();
    const auto bytes = Value().Bytes();
    const std::less<const std::byte*> isBefore;  // orders also pointers into different blocks
    // Both ends must lie in the file: 20 bytes at address 1040 in a file at 1000 give 40, and
    // bytes kept elsewhere give none.
    if (isBefore(bytes.data(), file.data()) || isBefore(file.data() + file.size(), bytes.data() + bytes.size())) {
        return std::nullopt;
    }
    return bytes.data() - file.data();
}

}
