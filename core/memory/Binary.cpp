/*
 * Implements copy on write over a shared, reference-counted buffer. Each change first asks whether
 * this is the buffer's only holder; if not, it prepares a new buffer and swaps it in only once
 * that has succeeded, so other copies keep their bytes.
 */
#include "core/memory/Binary.h"

#include <algorithm>

namespace morvik {

using ByteBuffer = Buffer_Referenced<uint8_t>;

uint8_t* Binary::WritablePointer() {
    // The buffer is read again after the check, which may have replaced it.
    return m_buffer && EnsureBufferOwned() ? m_buffer->WritablePointer() : nullptr;
}

bool Binary::Allocate(size_t length, ShrinkPolicy shrink, CopyPolicy copy) {
    if (m_buffer && m_buffer->IsUniquelyReferenced()) {
        return m_buffer->Allocate(length, shrink, copy);
    }
    auto own = MakeRef<ByteBuffer>();
    own->Assign(Pointer(), Length());  // borrowed only until the next line has copied what is to be kept
    if (!own->Allocate(length, shrink, copy)) {
        return false;
    }
    // The old buffer must be held until here, since `own` was copying from it.
    m_buffer = std::move(own);
    return true;
}

void Binary::Assign(const void* data, size_t length) {
    if (!m_buffer || !m_buffer->IsUniquelyReferenced()) {
        m_buffer = MakeRef<ByteBuffer>();
    }
    m_buffer->Assign(static_cast<const uint8_t*>(data), length);
}

bool Binary::Copy(const void* data, size_t length) {
    // A new buffer is filled even for a sole holder, so the source may lie in the present bytes.
    auto own = MakeRef<ByteBuffer>();
    if (!own->Copy(static_cast<const uint8_t*>(data), length)) {
        return false;
    }
    m_buffer = std::move(own);
    return true;
}

void Binary::Zero() {
    if (uint8_t* bytes = WritablePointer()) {
        std::fill_n(bytes, Length(), 0);
    }
}

bool Binary::operator==(const Binary& other) const {
    // Equal lengths above 0 mean that both buffers exist; a null one and an empty one compare
    // equal.
    return Length() == other.Length() && (IsEmpty() || *m_buffer == *other.m_buffer);
}

}
