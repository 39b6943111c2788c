/*
 * Records a graph of live objects and prints it as an indented tree in text or XML. Trace calls
 * EmitObject, which puts the object's node on a stack and runs its Emit; that calls back into the
 * Emit methods, which fill the node on top, and into EmitObject for what the object holds. Each
 * object has one node in a map, and nodes link to each other by plain pointers. Output then walks
 * the roots with a Report and leaves the graph as it was.
 */
#include "core/diagnostics/MemoryTracer.h"

#include "core/diagnostics/Trace.h"
#include "core/io/Path.h"
#include "core/io/ReplaceFile.h"
#include "core/text/XmlEscape.h"

#include <string>
#include <unordered_map>

namespace morvik::tilano {
namespace {

using Allocation = MemoryTracer::Allocation;

bool IsMemoryType(int type) {
    return type >= 0 && type < MemoryType::Count;
}

void AddSaturating(uint32_t& counter, size_t bytes) {
    // Clamped to the room that is left before the cast: from 0, adding 2^33 gives 4294967295, and
    // a full counter takes nothing more.
    counter += static_cast<uint32_t>(std::min<size_t>(bytes, UINT32_MAX - counter));
}

// Once for each object, however many hold it.
void AddToSubstitute(const Allocation& node) {
    if (Allocation* target = node.substitution) {
        for (int type = 0; type < MemoryType::Count; ++type) {
            AddSaturating(target->bytes[type], node.bytes[type]);
        }
        for (const auto& tag : node.tags) {
            target->tags.push_back(tag);
        }
    }
}

// Turns trees of allocations into lines, without their line ends.
class Report {
public:
    explicit Report(bool xml) : m_xml(xml) {}

    const List<std::string>& Lines() const { return m_lines; }

    void AddTree(const Allocation& node) {
        // The first tag is the name. AddXmlStart and AddText read tags[0] unchecked, so this
        // return must stay ahead of them.
        if (node.tags.empty()) {
            return;
        }
        m_xml ? AddXmlStart(node) : AddText(node);
        // m_open is the path from the root to here, and its length is the indent. An object
        // already on the path gets its line again, but its children are not walked, or a cycle
        // would never end.
        if (!m_open.Contains(&node)) {  // objects may hold each other
            m_open.push_back(&node);
            for (const Allocation* child : node.children) {
                AddTree(*child);
            }
            m_open.pop_back();
        }
        if (m_xml) {
            // m_open is as long as it was at the start tag, so both get the same indent.
            AddLine(0, Format(u"</%s>", EscapeXml(node.tags[0].text)));
        }
    }

private:
    void AddLine(size_t extraDepth, const String& text) {
        m_lines.push_back(std::string(m_open.size() + extraDepth, '\t') + text.ToStdString());
    }

    static String AddressOf(const Allocation& node) {
        return Format(u"0x%llx", static_cast<unsigned long long>(reinterpret_cast<uintptr_t>(node.object)));
    }

    void AddXmlStart(const Allocation& node) {
        AddLine(0, Format(u"<%s address=\"%s\">", EscapeXml(node.tags[0].text), AddressOf(node)));
        for (const auto& tag : std::span(node.tags).subspan(1)) {
            AddLine(1, Format(u"<Tag %d=\"%s\"/>", tag.type, EscapeXml(tag.text)));
        }
        for (int type = 0; type < MemoryType::Count; ++type) {
            if (node.bytes[type] != 0) {
                AddLine(1, Format(u"<Memory Name=\"%s\" Total=\"%u\" Shared=\"0\"/>",
                                  MemoryTracer::GetTypeDesc(MemoryType::Enum(type)), node.bytes[type]));
            }
        }
    }

    void AddText(const Allocation& node) {
        String line = Format(u"%s %s", AddressOf(node), node.tags[0].text);
        if (node.tags.size() > 1) {
            for (size_t index = 1; index < node.tags.size(); ++index) {
                line += index == 1 ? u"(" : u", ";
                line += node.tags[index].text;
            }
            line += u")";
        }
        line += u" - ";
        const char16_t* separator = u"";
        for (int type = 0; type < MemoryType::Count; ++type) {
            if (node.bytes[type] != 0) {
                line += std::exchange(separator, u", ");
                line += Format(u"%s: %s(%s)", MemoryTracer::GetTypeDesc(MemoryType::Enum(type)),
                               MemoryTracer::FormatSize(node.bytes[type]), MemoryTracer::FormatSize(0));
            }
        }
        AddLine(0, line);
    }

    bool m_xml;
    List<const Allocation*> m_open;
    List<std::string> m_lines;
};

}

struct MemoryTracer::Graph {
    std::unordered_map<const ITraceable*, Allocation> emitted;  // its nodes never move
    List<Allocation*> stack;
    List<const Allocation*> roots;
};

MemoryTracer::MemoryTracer() : m_graph(new Graph) {}

// Defaulted here because Graph, which m_graph deletes, is complete only in this file.
MemoryTracer::~MemoryTracer() = default;

void MemoryTracer::Trace(ITraceable* object) {
    if (object) {
        EmitObject(object);
        m_graph->roots.push_back(&m_graph->emitted.at(object));
    }
}

// Frees all nodes, so pointers got from GetRoot dangle afterwards. Must not be called from an
// Emit, as EmitObject still holds a reference to its node.
void MemoryTracer::Reset() {
    *m_graph = {};
}

size_t MemoryTracer::GetRootCount() const {
    return m_graph->roots.size();
}

const Allocation* MemoryTracer::GetRoot(size_t index) const {
    return index < GetRootCount() ? m_graph->roots[index] : nullptr;
}

bool MemoryTracer::IsObjectEmitted(const ITraceable* object) const {
    return m_graph->emitted.contains(object);
}

void MemoryTracer::Output(bool xml, const String& path) const {
    Report report(xml);
    for (const Allocation* root : m_graph->roots) {
        report.AddTree(*root);
    }
    if (path.empty()) {
        for (const auto& line : report.Lines()) {
            // The line goes in as an argument, so a percent sign in a tag is not read as a format.
            Debug::Trace(TraceLevel::Debug, "%s\n", line);
        }
        return;
    }
    std::string text;
    for (const auto& line : report.Lines()) {
        text += line + '\n';
    }
    if (!ReplaceFile(RelativeToAbsolute(path), text)) {
        Debug::Trace(TraceLevel::Debug, "Unable to output file %s\n", path);
    }
}

void MemoryTracer::EmitObject(ITraceable* object) {
    if (!object) {
        return;
    }
    // The entry exists before Emit runs, so an object reached again through a cycle is found here
    // and only linked, not emitted anew.
    const auto [entry, isNew] = m_graph->emitted.try_emplace(object);
    Allocation& node = entry->second;
    if (isNew) {
        node.object = object;
        m_graph->stack.push_back(&node);
        object->Emit(this);
        m_graph->stack.pop_back();
        AddToSubstitute(node);
    }
    // Waits until Emit is over and the node popped: now its substitution is known, and Current()
    // is its holder, or null for a root.
    SetAllocation(node);
}

// Links the node to its holder. A node with a substitute is left out, and what it holds goes to
// the substitute. shareCount grows each time the object is reached, also as a root.
void MemoryTracer::SetAllocation(Allocation& node) {
    if (Allocation* parent = Current(); parent && !node.substitution) {
        (parent->substitution ? parent->substitution : parent)->children.push_back(&node);
    }
    ++node.shareCount;
}

// Ignored for an object not yet reached and for the current one itself. Children are linked as
// they are emitted, so only those emitted after this call go to the substitute, whereas bytes and
// tags move when Emit is over.
void MemoryTracer::EmitSubstitutionObject(const ITraceable* object) {
    const auto entry = m_graph->emitted.find(object);
    if (Allocation* node = Current(); node && entry != m_graph->emitted.end() && &entry->second != node) {
        node->substitution = &entry->second;
    }
}

void MemoryTracer::EmitTag(const String& text, int tagType) {
    if (Allocation* node = Current()) {
        node->tags.push_back({tagType, text.IsNull() ? String::Empty() : text});
    }
}

void MemoryTracer::EmitTag(RealFloat value, int tagType) {
    EmitTag(Format(u"%f", value), tagType);
}

void MemoryTracer::EmitTag(int value, int tagType) {
    EmitTag(Format(u"%d", value), tagType);
}

void MemoryTracer::EmitType(MemoryType::Enum type) {
    if (Allocation* node = Current(); node && IsMemoryType(type)) {
        node->type = type;
    }
}

void MemoryTracer::EmitReferenceCount(int count) {
    // A count of 0 is passed over, which leaves the initial 1 in place.
    if (Allocation* node = Current(); node && count != 0) {
        node->referenceCount = count;
    }
}

// Searches from the innermost object outwards. The type is settled at this moment, so EmitType has
// to come first, and an object with several holders keeps the type found through the first.
void MemoryTracer::EmitAllocation(size_t bytes) {
    const auto& stack = m_graph->stack;
    const auto typed = std::find_if(stack.rbegin(), stack.rend(),
                                    [](const Allocation* node) { return node->type != MemoryType::Unknown; });
    EmitAllocation(bytes, typed == stack.rend() ? MemoryType::Node : (*typed)->type);
}

void MemoryTracer::EmitAllocation(size_t bytes, MemoryType::Enum type) {
    if (Allocation* node = Current(); node && IsMemoryType(type)) {
        AddSaturating(node->bytes[type], bytes);
    }
}

String MemoryTracer::GetTypeDesc(MemoryType::Enum type) {
    constexpr std::array<const char16_t*, MemoryType::Count> names{
        u"Unknown", u"Texture", u"Graphics", u"Audio", u"Font", u"Node", u"Mesh", u"Control", u"Material"};
    return names[IsMemoryType(type) ? type : MemoryType::Unknown];
}

// 1023 gives "1023", 1024 gives "1.00k" and 1048576 gives "1.00mb". Rounding turns 1048575, just
// below the limit, into "1024.00k".
String MemoryTracer::FormatSize(uint32_t bytes) {
    constexpr uint32_t kilobyte = 1024;
    constexpr uint32_t megabyte = kilobyte * kilobyte;
    if (bytes < kilobyte) {
        return Format(u"%d", bytes);
    }
    return bytes < megabyte ? Format(u"%.2fk", double(bytes) / kilobyte) : Format(u"%.2fmb", double(bytes) / megabyte);
}

Allocation* MemoryTracer::Current() const {
    return m_graph->stack.empty() ? nullptr : m_graph->stack.back();
}

}
