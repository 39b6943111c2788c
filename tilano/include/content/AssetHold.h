#pragma once

#include "core/containers/List.h"
#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"

#include <utility>

namespace morvik::tilano {

// Holds what its thread's loads add to the libraries or find there, for as long as it lives. Until the tree that names
// an asset stands, nobody else may hold it, and any collection would take it.
class AssetHold {
public:
    AssetHold() : m_outer(std::exchange(s_innermost, this)) {}
    ~AssetHold() { s_innermost = m_outer; }
    AssetHold(const AssetHold&) = delete;
    AssetHold& operator=(const AssetHold&) = delete;

    // For the libraries.
    static void Add(const Ref<Referenced>& asset) {
        for (AssetHold* hold = s_innermost; hold && asset; hold = hold->m_outer) {
            hold->m_assets.push_back(asset);
        }
    }

    const List<Ref<Referenced>>& GetAssets() const { return m_assets; }

private:
    static inline thread_local AssetHold* s_innermost = nullptr;

    AssetHold* const m_outer;
    List<Ref<Referenced>> m_assets;
};

}
