#pragma once

#include "content/ContentFormat.h"
#include "core/containers/List.h"
#include "core/memory/Binary.h"
#include "core/text/StringEncoded.h"

#include <span>
#include <vector>

namespace morvik::tilano {

// Builds the tree of a content file in memory and writes it out. Used by one thread at a time.
//
//     return out.WriteElement("Controller", NameHash("Sample"), [&] {
//         return out.Write("StartFrame", m_startFrame) && out.Write("Samples", m_samples);
//     });
//
// A failure sticks: a tree that lost a record is never saved.
class Serializer {
public:
    // Starts a new tree that is meant for this file.
    bool Initialize(const String& path);
    const String& GetPath() const { return m_path; }

    // Opens a child element. A class hash other than 0 becomes its attribute "Type".
    bool PushTag(Tag tag, uint32_t classHash = 0);
    bool PopTag();

    // An element that holds what `writeContent()` writes. That returns false to abandon the save.
    template <typename Function>
    bool WriteElement(Tag tag, uint32_t classHash, Function&& writeContent) {
        return PushTag(tag, classHash) && (writeContent() || Fail()) && PopTag();
    }
    template <typename Function>
    bool WriteElement(Tag tag, Function&& writeContent) {
        return WriteElement(tag, 0, writeContent);
    }

    bool WriteAttribute(Tag tag, const void* data, size_t size);
    bool WriteBytes(Tag tag, std::span<const std::byte> bytes) {
        return WriteAttribute(tag, bytes.data(), bytes.size());
    }

    template <PlainValue T>
    bool Write(Tag tag, const T& value) {
        return WriteAttribute(tag, &value, sizeof value);
    }
    bool Write(Tag tag, const String& text);
    bool Write(Tag tag, const Binary& bytes);

    // Plain values are packed into one attribute, others get an element each. An empty list writes nothing.
    template <typename T>
    bool Write(Tag tag, const List<T>& items) {
        if constexpr (PlainValue<T>) {
            return items.empty() || WriteAttribute(tag, items.data(), items.size() * sizeof(T));
        } else {
            for (const T& item : items) {
                if (!WriteElement(tag, [&] { return Write("item", item); })) {
                    return false;
                }
            }
            return true;
        }
    }

    // Replaces the file, so whoever still reads the old one keeps it, and so does the disk when writing fails.
    // With `checkRevision`, a file that somebody rewrote since `expectedRevision` was read is left alone.
    bool Save(const String& path, bool checkRevision = false, uint32_t expectedRevision = 0) const;

    // What a file of this revision would hold; empty while the tree is broken or has open elements.
    std::vector<std::byte> GetFileBytes(uint32_t revision = 1) const;

private:
    void Append(const void* data, size_t size);
    bool Fail();

    String m_path;
    std::vector<std::byte> m_records;
    std::vector<size_t> m_openElements;  // where their heads lie in m_records, outermost first
    bool m_failed = false;
};

}
