#pragma once

#include "gl2/graphics/GLName.h"

namespace morvik::tilano {

enum class IndexType { UInt16, UInt32, None };

// A GL element buffer. Render thread; it may be released on any.
class IndexBuffer {
public:
    // Both are 0 for None.
    static size_t GetIndexTypeSize(IndexType type);
    static GLenum GetIndexGLType(IndexType type);

    // Makes the GL buffer and fills it. False when the indices are too many, or GL refuses.
    bool Init(uint32_t count, const void* indices, IndexType type);
    // False again once the context has ended in which it was made.
    bool IsInitialized() const { return static_cast<bool>(m_buffer); }
    GLenum GetGLType() const { return GetIndexGLType(m_type); }
    uint32_t GetCount() const { return m_count; }

    void Bind();
    void Unbind();
    void Release();

private:
    GLName m_buffer;
    IndexType m_type = IndexType::None;
    uint32_t m_count = 0;
};

}
