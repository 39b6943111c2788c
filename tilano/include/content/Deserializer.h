#pragma once

#include "content/AssetFile.h"
#include "content/ContentFormat.h"
#include "core/containers/List.h"
#include "core/memory/Binary.h"
#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"
#include "core/registry/ClassFactory.h"
#include "core/text/StringEncoded.h"

#include <cstring>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace morvik {
class FileMapStream;
}

namespace morvik::tilano {

// Reads a content file in place. One element is current; attributes and children are looked up in it.
//
//     in.Read("StartFrame", m_startFrame);
//     if (const auto controller = in.Enter("Controller")) { ... }
//     in.ForEachNode("Node", [&] { Ref<Node> child = in.CreateObject<Node>(); ... });
//
// Always held by a Ref: whoever keeps a pointer into the file's bytes keeps a Ref to the reader too.
// No file, however broken, makes it read outside those bytes. Used by one thread at a time.
class Deserializer final : public Referenced {
public:
    // A place in the file; as a cursor, null stands before the first child.
    using Position = const tilanoNode*;

    // Loaders recurse as the file nests, so elements below this depth cannot be entered. One that is loaded from within
    // the load of another starts at the depth where that one stands.
    static constexpr size_t kDeepestNesting = 512;
    size_t GetDepth() const { return m_depthAround + m_stack.size(); }
    void SetDepthAround(size_t depth) { m_depthAround = depth; }

    // Makes the element that was current at its birth current again at its end, whatever was entered meanwhile.
    class [[nodiscard]] Scope {
    public:
        explicit Scope(Deserializer& reader) : Scope(reader, nullptr) {}
        ~Scope();
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

        // Whether the element asked for was entered.
        explicit operator bool() const { return m_entered; }

    private:
        friend class Deserializer;
        Scope(Deserializer& reader, Position element);

        Deserializer& m_reader;
        size_t m_depth;
        bool m_entered;
    };

    Deserializer();
    ~Deserializer() override;

    // Each makes the root element current. After a failure the reader is empty and finds nothing.
    bool Load(const String& path);
    bool Load(AAsset* asset);                  // takes the asset over
    bool Load(const void* data, size_t size);  // borrows the bytes, which must be aligned to four
    bool LoadCopy(const void* data, size_t size);

    // The whole file, into which all that is read in place points.
    std::span<const std::byte> GetFileBytes() const { return m_bytes; }
    uint32_t GetVersionStamp() const { return m_header.versionStamp; }
    uint32_t GetRevision() const { return m_header.revision; }

    // Where the file came from, so that the files it names are looked for in the same place.
    void SetAssetInfo(const AssetManagerObject& assetManager, const String& path);
    AssetManagerObject GetAssetManager() const { return m_assetManager; }  // unset for the file system
    String GetAssetPath() const { return m_assetPath; }

    // Enters the first child element with the tag, or an element met earlier, for as long as the result lives.
    Scope Enter(Tag tag) { return {*this, Find(tilanoNode::Element, tag, nullptr)}; }
    Scope EnterAt(Position element) { return {*this, element}; }
    Position GetPosition() const { return m_stack.empty() ? nullptr : m_stack.back(); }

    // Calls `visit()` inside each child element with the tag, or inside every one. A visitor that returns a bool
    // ends the walk with false. The result tells whether the walk came to its end.
    template <typename Function>
    bool ForEachNode(Tag tag, Function&& visit) {
        return Walk(tag, visit);
    }
    template <typename Function>
    bool ForEachNode(Function&& visit) {
        return Walk(std::nullopt, visit);
    }

    // The same, step by step: every call that returns true is matched by a PopNode.
    bool PushNode(Tag tag);
    bool AdvanceNode(Position& cursor);
    bool AdvanceToNode(Tag tag, Position& cursor);
    bool JumpToNode(Position element);
    void PopNode();  // never leaves the root

    uint32_t GetNodeCount() const { return CountElements(std::nullopt); }
    uint32_t GetNodeCount(Tag tag) const { return CountElements(tag); }

    // The payload of the first attribute with the tag, where it lies in the file: aligned to four.
    std::optional<std::span<const std::byte>> ReadBytes(Tag tag) const;
    bool ReadAttribute(Tag tag, const uint8_t** data, uint32_t& size) const;  // null for an empty payload

    // The same as packed values, leaving out a broken last one. Empty when the attribute is absent.
    template <PlainValue T>
    std::span<const T> ReadArray(Tag tag) const;

    // Each is false, and leaves the value alone, when the attribute is absent or too short.
    template <PlainValue T>
    bool Read(Tag tag, T& value) const;
    bool Read(Tag tag, bool& value) const;
    bool Read(Tag tag, String& text) const;
    bool Read(Tag tag, Binary& bytes) const;
    template <typename T>
    bool Read(Tag tag, List<T>& items);

    // The number is not checked, so the enumeration needs a fixed underlying type.
    template <typename E>
        requires(std::is_enum_v<E> && sizeof(E) == sizeof(uint32_t))
    bool ReadEnum(Tag tag, E& value) const {
        return Read(tag, value);
    }

    // A new object, not yet loaded, of the class that the current element's "Type" names.
    // Null when there is no such class or it is no T.
    template <typename T>
    Ref<T> CreateObject() const {
        uint32_t classHash = 0;
        return Read("Type", classHash) ? ClassFactory::Instance().Create<T>(classHash) : nullptr;
    }

private:
    void Unload();
    bool Parse(std::span<const std::byte> file);
    Position Find(tilanoNode::Type type, std::optional<Tag> tag, Position after) const;
    bool Advance(std::optional<Tag> tag, Position& cursor);
    uint32_t CountElements(std::optional<Tag> tag) const;
    template <typename Function>
    bool Walk(std::optional<Tag> tag, Function& visit);

    // One of these holds the bytes, unless they are borrowed.
    std::unique_ptr<FileMapStream> m_file;
    OwnedAsset m_asset;
    std::vector<std::byte> m_copy;

    std::span<const std::byte> m_bytes;
    ContentHeader m_header;
    std::vector<Position> m_stack;  // from the root to the current element
    size_t m_depthAround = 0;
    AssetManagerObject m_assetManager;
    String m_assetPath;
};

template <typename Function>
bool Deserializer::Walk(std::optional<Tag> tag, Function& visit) {
    for (Position child = nullptr; (child = Find(tilanoNode::Element, tag, child));) {
        const Scope inside = EnterAt(child);
        if (!inside) {
            return false;
        }
        if constexpr (std::is_void_v<decltype(visit())>) {
            visit();
        } else if (!visit()) {
            return false;
        }
    }
    return true;
}

template <PlainValue T>
std::span<const T> Deserializer::ReadArray(Tag tag) const {
    static_assert(alignof(T) <= tilanoNode::kAlignment && !std::is_same_v<T, bool>);
    const auto bytes = ReadBytes(tag).value_or(std::span<const std::byte>());
    return {reinterpret_cast<const T*>(bytes.data()), bytes.size() / sizeof(T)};
}

template <PlainValue T>
bool Deserializer::Read(Tag tag, T& value) const {
    const auto bytes = ReadBytes(tag);
    if (!bytes || bytes->size() < sizeof value) {
        return false;
    }
    std::memcpy(&value, bytes->data(), sizeof value);
    return true;
}

template <typename T>
bool Deserializer::Read(Tag tag, List<T>& items) {
    List<T> loaded;
    if constexpr (PlainValue<T>) {
        if (!ReadBytes(tag)) {
            return false;
        }
        using Stored = std::conditional_t<std::is_same_v<T, bool>, uint8_t, T>;  // not every byte is a bool
        const auto stored = ReadArray<Stored>(tag);
        if (!loaded.Copy(stored.data(), stored.size())) {
            return false;
        }
    } else {
        const auto readItem = [&] {
            constexpr bool absentWhenEmpty = !std::is_same_v<T, String> && !std::is_same_v<T, Binary>;
            return loaded.emplace_back() && (Read("item", loaded.back()) || absentWhenEmpty);
        };
        if (!ForEachNode(tag, readItem)) {
            return false;
        }
    }
    items = std::move(loaded);
    return true;
}

}
