#include "content/Serializer.h"

#include "core/Version.h"
#include "core/io/FileStream.h"
#include "core/io/ReplaceFile.h"

#include <cstring>
#include <optional>

namespace morvik::tilano {

namespace {

// Nothing when the file is missing, foreign, or too old to have one.
std::optional<uint32_t> StoredRevision(const String& path) {
    FileStream file;
    ContentHeader header;
    if (!file.Open(path, FileMode::Read) || file.Read(&header, sizeof header) != sizeof header) {
        return std::nullopt;
    }
    const bool hasRevision = header.magic == ContentHeader::kMagic && IsContentVersionStampOk(header.versionStamp) &&
                             header.versionStamp >= ContentHeader::kFirstStampWithRevision;
    return hasRevision ? std::optional(header.revision) : std::nullopt;
}

}

bool Serializer::Initialize(const String& path) {
    *this = Serializer();
    m_path = path;
    return true;
}

bool Serializer::PushTag(Tag tag, uint32_t classHash) {
    m_openElements.push_back(m_records.size());
    const tilanoNode head{.type = tilanoNode::Element, .tag = tag.Hash()};
    Append(&head, sizeof head);
    return classHash == 0 || Write("Type", classHash);
}

bool Serializer::PopTag() {
    if (m_openElements.empty()) {
        return Fail();
    }
    const size_t start = m_openElements.back();
    m_openElements.pop_back();
    const size_t size = m_records.size() - start - sizeof(tilanoNode);
    if (size > tilanoNode::kLargestPayload) {
        return Fail();
    }
    const auto storedSize = static_cast<uint32_t>(size);
    std::memcpy(&m_records[start + offsetof(tilanoNode, size)], &storedSize, sizeof storedSize);
    return true;
}

bool Serializer::WriteAttribute(Tag tag, const void* data, size_t size) {
    if (m_openElements.empty() || size > tilanoNode::kLargestPayload || (!data && size > 0)) {
        return Fail();
    }
    const tilanoNode head{.type = tilanoNode::Attribute, .size = static_cast<uint32_t>(size), .tag = tag.Hash()};
    Append(&head, sizeof head);
    Append(data, size);
    m_records.resize(tilanoNode::Padded(m_records.size()));
    return true;
}

bool Serializer::Write(Tag tag, const String& text) {
    if (text.IsNull()) {
        return WriteAttribute(tag, nullptr, 0);
    }
    const std::u16string units(text.View());
    return WriteAttribute(tag, units.c_str(), (units.size() + 1) * sizeof(char16_t));
}

bool Serializer::Write(Tag tag, const Binary& bytes) {
    return WriteAttribute(tag, bytes.data(), bytes.size());
}

bool Serializer::Save(const String& path, bool checkRevision, uint32_t expectedRevision) const {
    const std::optional<uint32_t> stored = checkRevision ? StoredRevision(path) : std::nullopt;
    if (stored && *stored != expectedRevision) {
        return false;
    }
    const std::vector<std::byte> bytes = GetFileBytes(stored.value_or(0) + 1);
    return !bytes.empty() && ReplaceFile(path, bytes);
}

std::vector<std::byte> Serializer::GetFileBytes(uint32_t revision) const {
    if (m_failed || !m_openElements.empty()) {
        return {};
    }
    const ContentHeader header{ContentHeader::kMagic, GetCurrentContentVersionStamp(), revision};
    std::vector<std::byte> bytes(sizeof header);
    std::memcpy(bytes.data(), &header, sizeof header);
    bytes.insert(bytes.end(), m_records.begin(), m_records.end());
    return bytes;
}

void Serializer::Append(const void* data, size_t size) {
    const auto* bytes = static_cast<const std::byte*>(data);
    m_records.insert(m_records.end(), bytes, bytes + size);
}

bool Serializer::Fail() {
    m_failed = true;
    return false;
}

}
