#pragma once

#include "core/math/RealFloat.h"
#include "core/memory/ScopedPointer.h"
#include "core/text/StringEncoded.h"

#include <array>

namespace morvik::tilano {

class MemoryTracer;

// An object that can say what memory it holds.
class ITraceable {
public:
    virtual ~ITraceable() = default;

    // First gives a name tag, without which the object and all below it are left out of the report.
    virtual void Emit(MemoryTracer* tracer) = 0;
};

struct MemoryType {
    enum Enum : int { Unknown, Texture, Graphics, Audio, Font, Node, Mesh, Control, Material, Count };
};

// 1 to 15 mean what their emitter says.
struct TagType {
    enum Enum : int { Name };
};

// Builds a report of the memory that live objects hold. An object that is reached twice is recorded once and shown
// under each holder. Belongs to one thread; the objects must not change while they are emitted.
class MemoryTracer {
public:
    struct Tag {
        int type;
        String text;
    };

    // What one object said about itself.
    struct Allocation {
        const ITraceable* object = nullptr;
        std::array<uint32_t, MemoryType::Count> bytes{};  // saturating
        List<Tag> tags;
        int referenceCount = 1;
        List<const Allocation*> children;
        MemoryType::Enum type = MemoryType::Unknown;  // Unknown: that of the nearest holder with a type
        int shareCount = 0;
        Allocation* substitution = nullptr;
    };

    MemoryTracer();
    ~MemoryTracer();

    // Adds a root to the report.
    void Trace(ITraceable* object);
    void Reset();

    size_t GetRootCount() const;
    const Allocation* GetRoot(size_t index) const;
    bool IsObjectEmitted(const ITraceable* object) const;

    // Writes the report as text or XML to a file or, for an empty path, to the trace.
    void Output(bool xml, const String& path) const;

    // ---- For Emit: all these concern the object that is being emitted.

    // Null is ignored.
    void EmitObject(ITraceable* object);

    template <class MapOfPointers>
    void EmitMapObject(const MapOfPointers& map) {
        for (const auto& [key, value] : map) {
            EmitObject(std::to_address(value));
        }
    }

    // Counts this object's bytes, tags and children as those of another, which was emitted before.
    void EmitSubstitutionObject(const ITraceable* object);

    void EmitTag(const String& text, int tagType = TagType::Name);
    void EmitTag(RealFloat value, int tagType);
    void EmitTag(int value, int tagType);
    void EmitType(MemoryType::Enum type);
    void EmitReferenceCount(int count);

    // Without a type the bytes count under the object's own, or its nearest holder's, or else Node.
    void EmitAllocation(size_t bytes);
    void EmitAllocation(size_t bytes, MemoryType::Enum type);
    void EmitAllocation(const String& text) { EmitAllocation(text.size() * sizeof(char16_t)); }
    void EmitAllocation(const String& text, MemoryType::Enum type) {
        EmitAllocation(text.size() * sizeof(char16_t), type);
    }

    template <class T>
    void EmitListAllocation(const List<T>& list) {
        EmitAllocation(list.size() * sizeof(T));
    }

    static String GetTypeDesc(MemoryType::Enum type);
    static String FormatSize(uint32_t bytes);

private:
    struct Graph;

    Allocation* Current() const;
    void SetAllocation(Allocation& node);

    ScopedPointer<Graph> m_graph;
};

}
