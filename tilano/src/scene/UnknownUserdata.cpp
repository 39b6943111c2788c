/*
 * Keeps a block of user data as raw bytes and writes it back as it was read.
 */
#include "scene/UnknownUserdata.h"

#include "core/io/MemoryStream.h"

namespace morvik::tilano {

bool UnknownUserdata::Save(MemoryStream& stream, Node*) {
    const auto size = static_cast<uint32_t>(m_bytes.size());
    return stream.Write(m_bytes.data(), size) == size;
}

bool UnknownUserdata::Load(MemoryStream& stream, Node*) {
    m_bytes.Clear();
    // An empty stream is a success and leaves no bytes.
    return stream.GetLength() == 0 || m_bytes.Copy(stream.GetBuffer(), stream.GetLength());
}

}
