#pragma once

#include "content/AssetFile.h"
#include "content/Deserializer.h"
#include "core/diagnostics/Trace.h"
#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"

#include <map>

namespace morvik::tilano {

// The reader of an asset in a package, or null after a trace. The package's name serves the traces only.
Ref<Deserializer> OpenStreamSourceAsset(const AssetManagerObject& assetManager, const String& apkName,
                                        const String& assetName);

// One library of a content file that stays open, so that an entry is loaded only when it is first asked for.
// Only entries whose first property is their "ID" can be found. Used under the lock of the library it serves.
template <typename T, typename K = uint32_t>
class StreamSource final : public Referenced {
public:
    explicit StreamSource(Tag libraryTag) : m_libraryTag(libraryTag) {}

    bool Load(const String& path);
    bool Load(const void* data, size_t size);  // keeps a copy
    bool LoadAPK(const AssetManagerObject& assetManager, const String& apkName, const String& assetName);

    // The file's path, or the package's and the asset's joined; empty for bytes from memory.
    const String& GetName() const { return m_name; }

    bool Find(const K& key, Ref<T>& found);

    // Unloads the entries that nobody else holds. They can be found again.
    void GarbageCollection();

    void AppendLoaded(List<Ref<T>>& loaded) const {
        for (const auto& [key, entry] : m_entries) {
            if (entry.loaded) {
                loaded.push_back(entry.loaded);
            }
        }
    }

private:
    struct Entry {
        Deserializer::Position position = nullptr;
        Ref<T> loaded;
    };

    bool Use(Ref<Deserializer> reader, const String& name);
    void GenerateMap();
    Ref<T> LoadEntry(Deserializer::Position position);

    const Tag m_libraryTag;
    Ref<Deserializer> m_reader;
    std::map<K, Entry> m_entries;
    String m_name;
};

template <typename T, typename K>
bool StreamSource<T, K>::Load(const String& path) {
    const auto reader = MakeRef<Deserializer>();
    return reader->Load(path) && Use(reader, path);
}

template <typename T, typename K>
bool StreamSource<T, K>::Load(const void* data, size_t size) {
    const auto reader = MakeRef<Deserializer>();
    return reader->LoadCopy(data, size) && Use(reader, String());
}

template <typename T, typename K>
bool StreamSource<T, K>::LoadAPK(const AssetManagerObject& assetManager, const String& apkName,
                                 const String& assetName) {
    const Ref<Deserializer> reader = OpenStreamSourceAsset(assetManager, apkName, assetName);
    return reader && Use(reader, apkName + assetName);
}

template <typename T, typename K>
bool StreamSource<T, K>::Find(const K& key, Ref<T>& found) {
    const auto indexed = m_entries.find(key);
    if (indexed == m_entries.end()) {
        return false;
    }
    Entry& entry = indexed->second;
    if (!entry.loaded) {
        const Ref<T> loaded = LoadEntry(entry.position);
        if (!loaded || loaded->GetID() != key) {
            return false;
        }
        entry.loaded = loaded;
    }
    found = entry.loaded;
    return true;
}

template <typename T, typename K>
void StreamSource<T, K>::GarbageCollection() {
    for (auto& [key, entry] : m_entries) {
        if (entry.loaded && entry.loaded->IsUniquelyReferenced()) {
            entry.loaded = nullptr;
        }
    }
}

template <typename T, typename K>
bool StreamSource<T, K>::Use(Ref<Deserializer> reader, const String& name) {
    m_reader = std::move(reader);
    m_name = name;
    GenerateMap();
    return true;
}

template <typename T, typename K>
void StreamSource<T, K>::GenerateMap() {
    m_entries.clear();
    Deserializer& in = *m_reader;
    const auto library = in.Enter(m_libraryTag);
    if (!library) {
        return;
    }
    in.ForEachNode([&] {
        const Deserializer::Position position = in.GetPosition();
        const auto firstProperty = in.Enter("Property");
        uint32_t name = 0;
        K key{};
        if (firstProperty && in.Read("Name", name) && name == NameHash("ID") && in.Read("Value", key)) {
            m_entries.try_emplace(key, position);
        }
    });
}

template <typename T, typename K>
Ref<T> StreamSource<T, K>::LoadEntry(Deserializer::Position position) {
    const auto element = m_reader->EnterAt(position);
    Ref<T> entry = element ? m_reader->template CreateObject<T>() : nullptr;
    if (!entry || !entry->Load(*m_reader)) {
        Debug::Trace(TraceLevel::Debug, "[StreamSource] item create failed\n");
        return nullptr;
    }
    return entry;
}

}
