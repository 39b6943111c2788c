/*
 * Packs the vertex attributes of a mesh into one block of bytes and uploads it whole to GL.
 * SetVertexCount comes first, because it drops the streams and their sizes are computed from the
 * count. AddVertexData then appends each attribute, and Init uploads the result. Later changes to
 * the bytes reach GL through UpdateVertexData.
 */
#include "gl2/graphics/buffers/VertexBuffer.h"

#include "core/diagnostics/Trace.h"
#include "gl2/graphics/GLQueries.h"

#include <algorithm>
#include <climits>
#include <cstring>

namespace morvik::tilano {

size_t VertexBuffer::GetVertexTypeSize(VertexType type) {
    switch (type) {
        case VertexType::Float1:
        // Four single bytes fill the same room as one float.
        case VertexType::Byte4:
            return sizeof(GLfloat);
        case VertexType::Float2:
            return 2 * sizeof(GLfloat);
        case VertexType::Float3:
            return 3 * sizeof(GLfloat);
        case VertexType::Float4:
            return 4 * sizeof(GLfloat);
        default:
            return 0;
    }
}

void VertexBuffer::SetVertexCount(uint32_t count) {
    Reset();
    m_vertexCount = count;
}

void VertexBuffer::Reset() {
    m_streams.resize(0);
    m_dataSize = 0;
    m_vertexCount = 0;
}

Binary* VertexBuffer::AddVertexData(AttributeType attribute, VertexType type, uint32_t setCount, const void* data) {
    const size_t room = INT_MAX - m_dataSize;  // counts come from files, and offsets are ints
    const size_t setSize = GetVertexTypeSize(type) * m_vertexCount;
    // Dividing avoids the overflow that multiplying could cause. With 100 vertices, a set of
    // Float3 takes 1200 bytes, so an empty buffer accepts 1789569 sets at most.
    if (setSize != 0 && setCount > room / setSize) {
        return nullptr;
    }
    const size_t size = setSize * setCount;
    if (m_dataSize + size > m_data.size() && !m_data.Allocate(m_dataSize + size)) {
        return nullptr;
    }
    // Without `data` the stream is still recorded, and the caller can write its bytes through the
    // returned block or GetData.
    if (data && size != 0) {
        std::memcpy(m_data.WritablePointer() + m_dataSize, data, size);
    }
    m_streams.push_back({attribute, type, setCount, m_dataSize});
    m_dataSize += size;
    return &m_data;
}

const VertexBuffer::VertexInfo* VertexBuffer::FindStream(AttributeType attribute) const {
    // If an attribute was added twice, the first stream is the one found.
    const VertexInfo* stream = std::ranges::find(m_streams, attribute, &VertexInfo::attribute);
    return stream == m_streams.end() ? nullptr : stream;
}

uint8_t* VertexBuffer::GetData(AttributeType attribute, uint32_t set) {
    const int offset = GetDataOffset(attribute, set);
    if (offset < 0) {
        Debug::Trace(TraceLevel::Debug, "VertexBuffer::GetData(): Could not locate attribute %d\n", attribute);
        return nullptr;
    }
    return m_data.WritablePointer() + offset;
}

int VertexBuffer::GetDataOffset(AttributeType attribute, uint32_t set) const {
    const VertexInfo* stream = FindStream(attribute);
    if (!stream || set >= stream->setCount) {
        return -1;
    }
    // With 100 vertices, set 1 of a Float2 stream at offset 1200 starts at 1200 + 1 * 8 * 100 =
    // 2000.
    return static_cast<int>(stream->offset + set * GetVertexTypeSize(stream->type) * m_vertexCount);
}

VertexType VertexBuffer::GetDataType(AttributeType attribute) const {
    const VertexInfo* stream = FindStream(attribute);
    return stream ? stream->type : VertexType::None;
}

bool VertexBuffer::Init(VertexBufferType type) {
    m_usage = type == VertexBufferType::Dynamic ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW;
    return gl::Succeeds([this] {
        m_buffer = gl::GenBuffer();
        UpdateVertexData();
    });
}

void VertexBuffer::UpdateVertexData() {
    Bind();
    // Sends only the part in use, as the block can be larger after a Reset.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(m_dataSize), m_data.data(), m_usage);
    Unbind();
}

void VertexBuffer::Bind() {
    glBindBuffer(GL_ARRAY_BUFFER, m_buffer.Get());
}

void VertexBuffer::Unbind() {
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

void VertexBuffer::Release() {
    Reset();
    ReleaseID();
}

}
