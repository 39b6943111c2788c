/*
 * Copies an array of 16-bit or 32-bit indices into a static GL element buffer. Init drops an
 * earlier buffer first, and Bind must precede a draw that takes its indices from here.
 */
#include "gl2/graphics/buffers/IndexBuffer.h"

#include "gl2/graphics/GLQueries.h"

#include <climits>

namespace morvik::tilano {

size_t IndexBuffer::GetIndexTypeSize(IndexType type) {
    switch (type) {
        case IndexType::UInt16:
            return sizeof(GLushort);
        case IndexType::UInt32:
            return sizeof(GLuint);
        default:
            return 0;
    }
}

GLenum IndexBuffer::GetIndexGLType(IndexType type) {
    switch (type) {
        case IndexType::UInt16:
            return GL_UNSIGNED_SHORT;
        case IndexType::UInt32:
            return GL_UNSIGNED_INT;
        default:
            return GL_NONE;
    }
}

bool IndexBuffer::Init(uint32_t count, const void* indices, IndexType type) {
    Release();
    const size_t size = GetIndexTypeSize(type) * count;
    // 536870912 indices of 32 bits make 2147483648 bytes, one more than INT_MAX, and are refused.
    if (size > INT_MAX) {
        return false;
    }
    m_type = type;
    m_count = count;
    return gl::Succeeds([&] {
        m_buffer = gl::GenBuffer();
        Bind();
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), indices, GL_STATIC_DRAW);
        // While an element buffer stays bound, GL reads the index pointer of a draw as an offset
        // into it, which would break draws from client memory.
        Unbind();
    });
}

void IndexBuffer::Bind() {
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffer.Get());
}

void IndexBuffer::Unbind() {
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

void IndexBuffer::Release() {
    m_buffer.Reset();
    m_type = IndexType::None;
}

}
