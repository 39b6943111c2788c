#pragma once

#include "core/containers/List.h"
#include "core/memory/Binary.h"
#include "gl2/graphics/GLName.h"

namespace morvik::tilano {

enum class AttributeType { Position, Normal, Tangent, TextureCoordinate, BoneWeights, BoneIndices, Color };
enum class VertexType { Float2, Float3, Float4, Float1, Byte4, None };
enum class VertexBufferType { Dynamic, Static };

// The attributes of a mesh, stream after stream in one block of bytes, and their copy in a GL array buffer.
// A stream is one or more sets, each with one element a vertex. Render thread; it may be released on any.
class VertexBuffer {
public:
    // In bytes.
    static size_t GetVertexTypeSize(VertexType type);

    // Both forget the streams, and keep their memory for the next.
    void SetVertexCount(uint32_t count);
    void Reset();
    uint32_t GetVertexCount() const { return m_vertexCount; }

    // Appends a stream, copied from `data` unless that is null. Returns all bytes; null when it does not fit.
    Binary* AddVertexData(AttributeType attribute, VertexType type, uint32_t setCount, const void* data);

    // Null, with a trace, -1 and None when there is no such stream or set.
    uint8_t* GetData(AttributeType attribute, uint32_t set = 0);
    int GetDataOffset(AttributeType attribute, uint32_t set = 0) const;
    VertexType GetDataType(AttributeType attribute) const;
    const Binary& GetDataBinary() const { return m_data; }

    // Makes the GL buffer and fills it. False when GL refuses.
    bool Init(VertexBufferType type);
    // False again once the context has ended in which it was made.
    bool IsInitialized() const { return static_cast<bool>(m_buffer); }
    // Fills it again, and leaves no buffer bound.
    void UpdateVertexData();

    void Bind();
    void Unbind();

    // Release also forgets the streams.
    void ReleaseID() { m_buffer.Reset(); }
    void Release();

private:
    struct VertexInfo {
        AttributeType attribute;
        VertexType type;
        uint32_t setCount;
        size_t offset;
    };

    const VertexInfo* FindStream(AttributeType attribute) const;

    List<VertexInfo> m_streams;
    Binary m_data;
    size_t m_dataSize = 0;  // the part that the streams use
    uint32_t m_vertexCount = 0;
    GLName m_buffer;
    GLenum m_usage = GL_STATIC_DRAW;
};

}
