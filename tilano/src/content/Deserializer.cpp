/*
 * Reads a tree of tagged, sized records in place, from a file, an asset or a block of memory.
 * Every load first unloads, then Parse checks the header and puts the root on a stack. The top of
 * that stack is the current element: attributes are read from its children, and entering a child
 * element pushes it. Positions and byte spans point into the loaded bytes, so they end with the
 * next load.
 */
#include "content/Deserializer.h"

#include "core/Version.h"
#include "core/diagnostics/Trace.h"
#include "core/io/ByteReader.h"
#include "core/io/FileMapStream.h"

#include <string_view>

namespace morvik::tilano {

namespace {

bool IsAligned(const void* address) {
    return reinterpret_cast<uintptr_t>(address) % tilanoNode::kAlignment == 0;
}

std::span<const std::byte> BytesAt(const void* data, size_t size) {
    return {static_cast<const std::byte*>(data), size};
}

// The record at the start of the bytes; null unless all of it lies within them.
const tilanoNode* RecordIn(std::span<const std::byte> bytes) {
    if (bytes.size() < sizeof(tilanoNode)) {
        return nullptr;
    }
    const auto* record = reinterpret_cast<const tilanoNode*>(bytes.data());
    // Subtracting from a length already known to be large enough cannot wrap, while adding to a
    // huge stored size might. With 8 bytes left after the record's header, a size of 8 passes and
    // 9 does not.
    return record->size <= bytes.size() - sizeof(tilanoNode) ? record : nullptr;
}

// Every walk takes its steps here. A child that reaches past its parent ends the walk, so all that is found
// below a root that lies in the file lies in the file too.
const tilanoNode* NextChild(const tilanoNode& parent, const tilanoNode* previous) {
    const std::span<const std::byte> children = parent.Payload();
    size_t offset = 0;
    if (previous) {
        // The next record follows the padded payload of the previous one, which must be a child of
        // this same parent. A payload of 5 bytes that begins at offset 12 leads to 12 + Padded(5).
        offset = static_cast<size_t>(previous->Payload().data() - children.data()) + tilanoNode::Padded(previous->size);
    }
    // Padding after the last child may carry the offset past the end, where subspan would be
    // undefined.
    return offset <= children.size() ? RecordIn(children.subspan(offset)) : nullptr;
}

const tilanoNode* RootIn(std::span<const std::byte> records) {
    const tilanoNode* root = RecordIn(records);
    if (root && root->size <= tilanoNode::kLargestPayload) {
        return root;
    }
    // The root may be null here because too few bytes are left, so the trace reads the fields
    // afresh instead of through the pointer.
    const auto head = ByteReader(records).Read<tilanoNode>();
    Debug::Trace(TraceLevel::Error, "Invalid tilanoNode (Type:%u, Size:%u, Tag:%u\n", head.type, head.size, head.tag);
    return nullptr;
}

}

// The depth must be taken before the jump, which grows the stack when it succeeds.
Deserializer::Scope::Scope(Deserializer& reader, Position element)
    : m_reader(reader), m_depth(reader.m_stack.size()), m_entered(reader.JumpToNode(element)) {}

Deserializer::Scope::~Scope() {
    // Drops the element and whatever was left above it. The minimum keeps resize from growing the
    // stack with null entries: if the depth was 3 and the stack is down to 1, it stays at 1.
    m_reader.m_stack.resize(std::min(m_depth, m_reader.m_stack.size()));
}

Deserializer::Deserializer() = default;

Deserializer::~Deserializer() {
    Debug::Trace(TraceLevel::Debug, "[Deserializer] destructor, this=%p, m_asset=%p\n", this, m_asset.get());
}

bool Deserializer::Load(const String& path) {
    Unload();
    if (path.empty()) {
        return false;
    }
    m_file = std::make_unique<FileMapStream>();
    if (!m_file->Open(path)) {
        Debug::Trace(TraceLevel::Debug, "Unable to open file %s\n", path);
        return false;
    }
    Debug::Trace(TraceLevel::Debug, "Successful to open file %s\n", path);
    if (!Parse(m_file->GetBytes())) {
        return false;
    }
    // Set only on success; after a failed load the earlier path remains.
    m_assetPath = path;
    return true;
}

// Takes ownership of the asset, even when the load fails. It must not be the asset already held,
// since Unload closes that one first.
bool Deserializer::Load(AAsset* asset) {
    Debug::Trace(TraceLevel::Debug, "[Deserializer] Load, this=%p, pAsset=%p\n", this, asset);
    if (asset && m_asset) {
        Debug::Trace(TraceLevel::Debug,
                     "[Deserializer] Load, previous m_asset(%p) exist, close it before reload from new pAsset(%p).\n",
                     m_asset.get(), asset);
    }
    Unload();
    if (!asset) {
        Debug::Trace(TraceLevel::Error, "AAsset is null.\n");
        return false;
    }
    m_asset.reset(asset);
    const void* buffer = AAsset_getBuffer(asset);
    if (!IsAligned(buffer)) {
        Debug::Trace(TraceLevel::Error,
                     "[Deserializer] The apk is not alignment. Please ensure alignment at 4-byte boundaries.\n");
        m_asset.reset();
        return false;
    }
    // Null passes the alignment test, so it is caught here.
    return buffer && Parse(BytesAt(buffer, AAsset_getLength(asset)));
}

// Borrows the memory without copying it: the block must stay in place and unchanged while the
// reader uses it.
bool Deserializer::Load(const void* data, size_t size) {
    Unload();
    return data && IsAligned(data) && Parse(BytesAt(data, size));
}

// The caller may free its block afterwards, and the block needs no alignment. It must not lie in
// this reader's own bytes, which Unload releases before the copy is made.
bool Deserializer::LoadCopy(const void* data, size_t size) {
    Unload();
    if (!data) {
        return false;
    }
    const std::span<const std::byte> bytes = BytesAt(data, size);
    m_copy.assign(bytes.begin(), bytes.end());
    return Parse(m_copy);
}

void Deserializer::SetAssetInfo(const AssetManagerObject& assetManager, const String& path) {
    m_assetManager = assetManager;
    m_assetPath = path;
}

// The search starts at the first child each time, so repeated elements need AdvanceToNode and a
// cursor.
bool Deserializer::PushNode(Tag tag) {
    return JumpToNode(Find(tilanoNode::Element, tag, nullptr));
}

bool Deserializer::AdvanceNode(Position& cursor) {
    return Advance(std::nullopt, cursor);
}

bool Deserializer::AdvanceToNode(Tag tag, Position& cursor) {
    return Advance(tag, cursor);
}

bool Deserializer::JumpToNode(Position element) {
    if (!element || element->type != tilanoNode::Element || GetDepth() >= kDeepestNesting) {
        return false;
    }
    m_stack.push_back(element);
    return true;
}

void Deserializer::PopNode() {
    // The root stays at the bottom, so surplus calls leave a current element. After a push that
    // failed, a pop would leave the enclosing element instead.
    if (m_stack.size() > 1) {
        m_stack.pop_back();
    }
}

std::optional<std::span<const std::byte>> Deserializer::ReadBytes(Tag tag) const {
    const tilanoNode* attribute = Find(tilanoNode::Attribute, tag, nullptr);
    // A missing attribute gives nullopt, and one without content gives an empty span.
    return attribute ? std::optional(attribute->Payload()) : std::nullopt;
}

bool Deserializer::ReadAttribute(Tag tag, const uint8_t** data, uint32_t& size) const {
    const auto bytes = ReadBytes(tag);
    if (!bytes) {
        return false;
    }
    *data = bytes->empty() ? nullptr : reinterpret_cast<const uint8_t*>(bytes->data());
    size = static_cast<uint32_t>(bytes->size());
    return true;
}

bool Deserializer::Read(Tag tag, bool& value) const {
    uint8_t stored = 0;
    if (!Read(tag, stored)) {
        return false;
    }
    value = stored != 0;
    return true;
}

bool Deserializer::Read(Tag tag, String& text) const {
    const auto bytes = ReadBytes(tag);
    if (!bytes) {
        return false;
    }
    // An odd last byte is dropped: 7 bytes hold 3 code units.
    const std::u16string_view units(reinterpret_cast<const char16_t*>(bytes->data()), bytes->size() / sizeof(char16_t));
    // The text ends at the first zero unit. Without one, find returns npos and the minimum selects
    // the full length.
    text = bytes->empty() ? String() : String(units.data(), std::min(units.find(u'\0'), units.size()));
    return true;
}

bool Deserializer::Read(Tag tag, Binary& bytes) const {
    const auto stored = ReadBytes(tag);
    if (!stored) {
        return false;
    }
    if (stored->empty()) {
        bytes.Clear();
        return true;
    }
    return bytes.Copy(stored->data(), stored->size());
}

void Deserializer::Unload() {
    // The stack and the span point into the storage released below, so they are emptied too. The
    // asset manager and path are kept.
    m_stack.clear();
    m_bytes = {};
    m_header = {};
    m_file.reset();
    m_asset.reset();
    m_copy = {};
}

bool Deserializer::Parse(std::span<const std::byte> file) {
    ByteReader in(file);
    m_header.magic = in.Read<uint32_t>();
    const auto versionStamp = in.Read<uint32_t>();
    if (!in.Ok()) {
        return false;
    }
    // A wrong magic number makes the stamp 0, so a foreign file goes through the same version test
    // and message.
    m_header.versionStamp = m_header.magic == ContentHeader::kMagic ? versionStamp : 0;
    if (!IsContentVersionStampOk(m_header.versionStamp)) {
        Debug::Trace(TraceLevel::Error, "Unsupported content version stamp %d. (Supported range %d to %d.)\n",
                     m_header.versionStamp, GetMinimumContentVersionStamp(), GetCurrentContentVersionStamp());
        return false;
    }
    if (m_header.versionStamp >= ContentHeader::kFirstStampWithRevision) {
        m_header.revision = in.Read<uint32_t>();
    }
    if (!in.Ok()) {
        return false;
    }
    if (m_header.versionStamp < ContentHeader::kOldestReadableStamp) {
        Debug::Trace(
            TraceLevel::Error,
            "Deserializer::Load(); Trying to load old tln file with 256MB file limit. Please re-export asset.\n");
        return false;
    }
    const tilanoNode* root = RootIn(file.subspan(sizeof(ContentHeader)));
    // Only a valid root fills the stack. After a failed load it is empty, and every search finds
    // nothing.
    if (root) {
        m_bytes = file;
        m_stack.push_back(root);
    }
    return root != nullptr;
}

// Looks at direct children only, starting behind `after`, or at the first when that is null. Tags
// are compared by hash, and without a tag any record of the type matches.
Deserializer::Position Deserializer::Find(tilanoNode::Type type, std::optional<Tag> tag, Position after) const {
    if (m_stack.empty()) {
        return nullptr;
    }
    const tilanoNode& parent = *m_stack.back();
    Position child = NextChild(parent, after);
    while (child && (child->type != type || (tag && child->tag != tag->Hash()))) {
        child = NextChild(parent, child);
    }
    return child;
}

// Enters the element it finds, so the caller must pop it before advancing again; otherwise the
// search would run among that element's own children. The cursor starts as null and moves only on
// success.
bool Deserializer::Advance(std::optional<Tag> tag, Position& cursor) {
    const Position next = Find(tilanoNode::Element, tag, cursor);
    if (!JumpToNode(next)) {
        return false;
    }
    cursor = next;
    return true;
}

uint32_t Deserializer::CountElements(std::optional<Tag> tag) const {
    uint32_t count = 0;
    // Each match is where the next search starts. Nothing is pushed, so the current element stays
    // the same.
    for (Position child = nullptr; (child = Find(tilanoNode::Element, tag, child));) {
        ++count;
    }
    return count;
}

}
