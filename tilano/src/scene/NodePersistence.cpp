/*
 * Writes nodes to a serializer and restores them, along with the user data records attached to
 * them. Records are stored as numbered pairs of type and chunk, and types that cannot be created
 * are kept as unknown records. Loading and reloading are framed by begin and end events. Most
 * steps are chained so that the first failure ends the operation.
 */
#include "scene/Node.h"

#include "scene/UnknownUserdata.h"
#include "scene/timeline/Timeline.h"

#include "core/diagnostics/Trace.h"
#include "core/io/MemoryStream.h"
#include "core/registry/ClassFactory.h"

#include <cmath>

// A node's element holds its properties, its user data, its children and then what its class adds.
namespace morvik::tilano {

namespace {

Tag UserDataTypeTag(uint32_t index) {
    return Format(u"UserdataType%d", index).Hash();
}

Tag UserDataChunkTag(uint32_t index) {
    return Format(u"UserdataChunk%d", index).Hash();
}

// Halves round up, also below zero: 2.5 becomes 3 and -2.5 becomes -2. Save applies this to the
// live node, not just to the output.
void RoundToFrame(RealProperty& frames) {
    frames = std::floor(frames.Value() + 0.5f);
}

}

bool Node::Save(Serializer& out) {
    RoundToFrame(InFrame);
    RoundToFrame(Duration);
    return out.WriteElement("Node", GetSerializeType(), [&] {
        return m_properties.Save(out) && SaveUserData(out) && SaveChildren(out) && InternalSave(out);
    });
}

bool Node::SaveUserData(Serializer& out) {
    const auto count = static_cast<uint32_t>(m_userData.size());
    bool saved = out.Write("UserdataCount", count);
    for (uint32_t index = 0; saved && index < count; ++index) {
        NodeUserdata& record = *m_userData[index];
        MemoryStream chunk;
        saved = out.Write(UserDataTypeTag(index), record.GetClassSerializationId()) && record.Save(chunk, this) &&
                out.WriteAttribute(UserDataChunkTag(index), chunk.GetBuffer(), chunk.GetLength());
    }
    return saved;
}

bool Node::SaveChildren(Serializer& out) {
    // Leaving the children out on request counts as success.
    if (!m_saveChildren) {
        return true;
    }
    for (const Ref<Node>& child : m_children) {
        if (!child->Save(out)) {
            Debug::Trace(TraceLevel::Debug, "Failed to save node!\n");
            return false;
        }
    }
    return true;
}

bool Node::Load(Deserializer& in) {
    BeginNodeSerialization()(this);
    // A failure here returns without the end event, so a begin event is no promise that an end
    // follows.
    if (!m_properties.Load(in) || !LoadUserData(in) || !InternalLoad(in)) {
        return false;
    }
    EndSerializationUnlessTimeline();
    return true;
}

bool Node::LoadUserData(Deserializer& in) {
    uint32_t type = 0;
    // The base class's own hash stands for no record, so reading goes on to the numbered form.
    // With no count either, the node simply has no user data.
    if (in.Read("UserdataType", type) && type != NodeUserdata::s_ClassNameHash) {  // older files have one record
        return LoadUserDataRecord(in, type, "UserdataChunk");
    }
    uint32_t count = 0;
    in.Read("UserdataCount", count);
    for (uint32_t index = 0; index < count; ++index) {
        if (!in.Read(UserDataTypeTag(index), type) || !LoadUserDataRecord(in, type, UserDataChunkTag(index))) {
            return false;
        }
    }
    return true;
}

bool Node::LoadUserDataRecord(Deserializer& in, uint32_t type, Tag chunk) {
    const auto bytes = in.ReadBytes(chunk);
    if (!bytes) {
        return false;
    }
    Ref<NodeUserdata> record = ClassFactory::Instance().Create<NodeUserdata>(type);
    if (!record) {
        // The placeholder is given the type id that the factory could not create, so the record is
        // not dropped.
        record = MakeRef<UnknownUserdata>(type);
    }
    MemoryStream stream(bytes->data(), static_cast<uint32_t>(bytes->size()));
    record->Load(stream, this);
    SetUserData(record);
    return true;
}

bool Node::Reload() {
    BeginNodeSerialization()(this);
    // Walks a copy of the list, because a record that calls SetUserData while reloading would
    // otherwise change the list under the loop.
    for (const Ref<NodeUserdata>& record : List(m_userData)) {
        record->Reload(this);
    }
    EndSerializationUnlessTimeline();
    return true;
}

void Node::EndSerializationUnlessTimeline() {
    // A timeline gets its begin event above but no end event from here.
    if (!IsType(Timeline::s_ClassNameHash)) {
        EndNodeSerialization()(this);
    }
}

}
