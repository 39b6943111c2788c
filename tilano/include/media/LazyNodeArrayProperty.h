#pragma once

#include "content/Deserializer.h"
#include "content/IHostInterface.h"
#include "content/Serializer.h"
#include "scene/properties/PropertyBase.h"

namespace morvik::tilano {

// An array of objects that stay in their content file until they are asked for. Tools, which run without a host,
// read them all at once. They are made by the registry, as the class of that name hash.
template <class T, uint32_t ClassHash>
class LazyNodeArrayProperty : public PropertyBase {
public:
    size_t GetCount() const { return m_pending.empty() ? m_loaded.size() : m_pending.size(); }

    // A pending object is read anew at each call, and not kept. Null when that fails.
    Ref<T> GetAt(size_t index) const { return m_pending.empty() ? m_loaded[index] : LazyLoad(m_pending[index]); }

    void Set(List<Ref<T>> objects) {
        m_loaded = std::move(objects);
        m_pending.clear();
        m_deserializer.reset();
    }

    // One object that cannot be read leaves the array empty.
    bool LoadAllNodes() {
        List<Ref<T>> objects;
        for (size_t i = 0; i < GetCount(); ++i) {
            objects.push_back(GetAt(i));
        }
        const bool whole = !objects.Contains(nullptr);
        Set(whole ? std::move(objects) : List<Ref<T>>());
        return whole;
    }

    bool Load(Deserializer& in) override {
        Set({});
        const auto list = in.Enter("NodeList");
        if (!list) {
            return true;
        }
        const bool listed = in.ForEachNode("Node", [&] {
            m_deserializer = &in;
            m_pending.push_back(in.GetPosition());
        });
        return listed && (GetHostInterface() || LoadAllNodes());
    }

    bool Serialize(Serializer& out) override {
        const auto saveOne = [&](const Ref<T>& object) {
            return out.WriteElement("Node", [&] { return object->Save(out); });
        };
        const auto saveAll = [&] { return std::ranges::all_of(m_loaded, saveOne); };
        return LoadAllNodes() && (m_loaded.empty() || out.WriteElement("NodeList", saveAll));
    }

    bool Clone(const IPropertySerialize& source) override {
        const auto* other = dynamic_cast<const LazyNodeArrayProperty*>(&source);
        if (other) {
            *this = *other;
        }
        return other != nullptr;
    }

    void Emit(MemoryTracer* tracer) override {
        for (const Ref<T>& object : m_loaded) {
            object->Emit(tracer);
        }
    }

private:
    Ref<T> LazyLoad(Deserializer::Position record) const {
        const auto node = m_deserializer->EnterAt(record);
        const auto stored = m_deserializer->Enter("Type");
        const Ref<T> object = ClassFactory::Instance().Create<T>(ClassHash);
        return node && stored && object && object->Load(*m_deserializer) ? object : nullptr;
    }

    List<Deserializer::Position> m_pending;  // in m_deserializer
    List<Ref<T>> m_loaded;
    Ref<Deserializer> m_deserializer;
};

}
