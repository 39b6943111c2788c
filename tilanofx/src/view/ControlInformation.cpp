/*
 * Stores a control's type id and attributes on a node, and writes and reads them as a binary
 * record. Load parses into locals, takes them over only when the record was complete, and then
 * calls Reload, which raises OnControlLoaded for whoever builds controls. NodeValidation reads the
 * same record back from the node's user data.
 */
#include "view/ControlInformation.h"

#include "core/diagnostics/Trace.h"
#include "core/io/ByteReader.h"
#include "core/io/MemoryStream.h"
#include "scene/Node.h"

#include <endian.h>

namespace morvik::fx {

using namespace tilano;

namespace {

// Copies the value's bytes as they lie in memory, so callers have to bring numbers into big-endian
// order first.
template <class T>
bool Write(Stream& out, const T& value) {
    return out.Write(&value, sizeof(value)) == sizeof(value);
}

bool WriteText(Stream& out, const String& text) {
    // The count has 16 bits: 65535 units still fit, while 65536 would be stored as 0.
    if (text.size() > UINT16_MAX) {
        Debug::Trace(TraceLevel::Error, "[ControlInformation] A text of %d units is too long to save\n", text.Length());
        return false;
    }
    return Write<uint16_t>(out, htobe16(text.size())) &&
           std::ranges::all_of(text.View(), [&](char16_t unit) { return Write<uint16_t>(out, htobe16(unit)); });
}

String ReadText(ByteReader& in) {
    // The count sizes the buffer before the units are read, so a text of two units takes 2 + 4 = 6
    // bytes.
    std::u16string units(be16toh(in.Read<uint16_t>()), u'\0');
    in.ReadArray(units.data(), units.size());
    for (char16_t& unit : units) {
        unit = be16toh(unit);
    }
    return units;
}

}

ControlInformation::LoadedEvent& ControlInformation::OnControlLoaded() {
    // Never destroyed, so listeners can still disconnect while static objects are being torn down.
    static LoadedEvent& loaded = *new LoadedEvent;
    return loaded;
}

void ControlInformation::AddTo(Node& node, const Guid& typeId, const String& controlName,
                               const ControlAttributes& furtherAttributes) {
    ControlAttributes all{{attributes::kControlName, controlName}, {attributes::kControlTypeId, typeId.ToString()}};
    for (const auto& [key, value] : furtherAttributes) {
        all.Add(key, value);
    }
    node.SetUserData(MakeRef<ControlInformation>(typeId, std::move(all)));
}

bool ControlInformation::Save(MemoryStream& stream, Node* /*node*/) {
    const auto writePair = [&](const auto& pair) {
        return WriteText(stream, pair.key) && WriteText(stream, pair.value);
    };
    return Write(stream, m_typeId) && Write<uint32_t>(stream, htobe32(m_attributes.size())) &&
           std::ranges::all_of(m_attributes, writePair);
}

bool ControlInformation::Load(MemoryStream& stream, Node* node) {
    ByteReader in(stream.GetBuffer(), stream.GetLength());
    // The reader starts at the front of the buffer, while the record starts at the stream's
    // position.
    in.Skip(stream.GetPosition());

    const auto typeId = in.Read<Guid>();
    ControlAttributes loaded;
    // Asking the reader in every round ends the loop soon after the bytes run out, however large
    // the stored count is.
    for (uint32_t left = be32toh(in.Read<uint32_t>()); left > 0 && in.Ok(); --left) {
        const String key = ReadText(in);
        loaded.Add(key, ReadText(in));
    }
    if (!in.Ok()) {
        Debug::Trace(TraceLevel::Error, "[ControlInformation] The record ends too early\n");
        return false;
    }
    m_typeId = typeId;
    m_attributes.swap(loaded);
    return Reload(node);
}

bool ControlInformation::Reload(Node* node) {
    OnControlLoaded()(node, m_typeId, m_attributes);
    return true;
}

void ControlInformation::Emit(MemoryTracer* tracer) {
    tracer->EmitAllocation(sizeof(*this), MemoryType::Control);
    EmitAttributes(m_attributes, *tracer);
}

bool NodeValidation::GetPropertyValue(Node* node, const String& key, String& value) {
    const Ref<ControlInformation> record = node ? node->GetUserData<ControlInformation>() : nullptr;
    const String* found = record ? record->GetAttributes().Find(key) : nullptr;
    if (found) {
        value = *found;
    }
    return found != nullptr;
}

void NodeValidation::WarnOfMissingNode(Node& node, const String& name) {
    // The node's own name is the fallback, as the lookup leaves the variable alone when the record
    // has no control name.
    String controlName = node.Name.Value();
    GetPropertyValue(&node, attributes::kControlName, controlName);
    Debug::Trace(TraceLevel::Warning, "Control %s has no node %s inside\n", controlName, name);
}

}
