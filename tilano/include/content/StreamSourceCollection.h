#pragma once

#include "content/StreamSource.h"

#include <algorithm>
#include <vector>

namespace morvik::tilano {

// The stream sources of one library, in the order they are asked. Used under that library's lock.
template <typename T, typename K = uint32_t>
class StreamSourceCollection final : public Referenced {
public:
    explicit StreamSourceCollection(Tag libraryTag) : m_libraryTag(libraryTag) {}

    // Each puts a source at the index: 0 is asked first, a negative one or one past the end means last.
    // A file or an asset that is here already is only moved.
    bool Load(const String& path, int index) {
        return !path.empty() && (Move(path, index) || Add(index, [&](Source& source) { return source.Load(path); }));
    }
    bool Load(const void* data, size_t size, int index) {
        return Add(index, [&](Source& source) { return source.Load(data, size); });
    }
    bool LoadAPK(const AssetManagerObject& assetManager, const String& apkName, const String& assetName, int index) {
        return Move(apkName + assetName, index) ||
               Add(index, [&](Source& source) { return source.LoadAPK(assetManager, apkName, assetName); });
    }

    // Negative when no source has the name.
    int FindIndex(const String& name) const {
        const auto source = std::ranges::find_if(m_sources, [&](const auto& each) { return each->GetName() == name; });
        return name.empty() || source == m_sources.end() ? -1 : static_cast<int>(source - m_sources.begin());
    }

    bool ChangeIndex(int from, int to) {
        if (!Holds(from)) {
            return false;
        }
        const Ref<Source> source = m_sources[from];
        m_sources.erase(m_sources.begin() + from);
        Insert(source, to);
        return true;
    }

    bool Find(const K& key, Ref<T>& found) {
        return std::ranges::any_of(m_sources, [&](const auto& source) { return source->Find(key, found); });
    }

    void GarbageCollection() {
        for (const auto& source : m_sources) {
            source->GarbageCollection();
        }
    }

    void AppendLoaded(List<Ref<T>>& loaded) const {
        for (const auto& source : m_sources) {
            source->AppendLoaded(loaded);
        }
    }

private:
    using Source = StreamSource<T, K>;

    bool Holds(int index) const { return index >= 0 && index < std::ssize(m_sources); }
    bool Move(const String& name, int index) { return ChangeIndex(FindIndex(name), index); }

    void Insert(const Ref<Source>& source, int index) {
        m_sources.insert(Holds(index) ? m_sources.begin() + index : m_sources.end(), source);
    }

    template <typename Function>
    bool Add(int index, Function load) {
        const auto source = MakeRef<Source>(m_libraryTag);
        if (!load(*source)) {
            return false;
        }
        Insert(source, index);
        return true;
    }

    const Tag m_libraryTag;
    std::vector<Ref<Source>> m_sources;
};

}
