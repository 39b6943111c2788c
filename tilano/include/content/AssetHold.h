#pragma once

#include "core/callables/function.h"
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

    // For the libraries, which say how to take out an asset that is new there.
    static void Add(const Ref<Referenced>& asset, const function<void()>& takeOut = nullptr) {
        for (AssetHold* hold = s_innermost; hold && asset; hold = hold->m_outer) {
            hold->m_assets.push_back(asset);
            if (takeOut) {
                hold->m_takeOuts.push_back(takeOut);
            }
        }
    }

    const List<Ref<Referenced>>& GetAssets() const { return m_assets; }

    // Whether another load of this thread is under way around this one.
    bool IsNested() const { return m_outer; }

    // For a file that is refused: the libraries lose what only it has brought, which may be half read and would hide
    // what the whole file brings.
    void TakeOutNewAssets() const {
        for (const auto& takeOut : m_takeOuts) {
            takeOut();
        }
    }

private:
    static inline thread_local AssetHold* s_innermost = nullptr;

    AssetHold* const m_outer;
    List<Ref<Referenced>> m_assets;
    List<function<void()>> m_takeOuts;
};

}
