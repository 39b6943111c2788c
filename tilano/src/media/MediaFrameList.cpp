/*
 * A queue of frames that also adds up their bytes and durations, so that it can be full by count,
 * size or length. Its methods lock the mutex and KeepFirst calls others while holding it, so the
 * same thread must be able to lock it again.
 */
#include "media/MediaFrameList.h"

namespace morvik::tilano {

bool MediaFrameList::Push(const Ref<IMediaFrame>& frame) {
    AutoLock lock(m_mutex);
    const bool pushed = GatedList::Push(frame);
    m_bytes += frame->GetSize();
    m_duration += frame->GetDuration();
    return pushed;
}

Ref<IMediaFrame> MediaFrameList::Pop() {
    AutoLock lock(m_mutex);
    Ref<IMediaFrame> frame = GatedList::Pop();
    if (frame) {
        m_bytes -= frame->GetSize();
        m_duration -= frame->GetDuration();
    }
    return frame;
}

void MediaFrameList::Clear() {
    AutoLock lock(m_mutex);
    GatedList::Clear();
    m_bytes = 0;
    m_duration = 0;
}

void MediaFrameList::KeepFirst() {
    AutoLock lock(m_mutex);
    const Ref<IMediaFrame> first = Peek();
    // Sets the totals to 0, and Push then counts the kept frame anew.
    Clear();
    if (first) {
        Push(first);
    }
}

bool MediaFrameList::IsFull() const {
    AutoLock lock(m_mutex);
    // A limit of 0 is none.
    return GatedList::IsFull() || (m_maxBytes != 0 && m_bytes >= m_maxBytes) ||
           (m_maxDuration > 0 && m_duration >= m_maxDuration);
}

uint32_t MediaFrameList::GetSize() const {
    AutoLock lock(m_mutex);
    return m_bytes;
}

RealFloat MediaFrameList::GetDuration() const {
    AutoLock lock(m_mutex);
    return m_duration;
}

}
