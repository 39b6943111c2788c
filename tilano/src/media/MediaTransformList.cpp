/*
 * Runs a frame through its transforms in list order, with one mutex held both while they run and
 * while the list changes.
 */
#include "media/MediaTransformList.h"

namespace morvik::tilano {

void MediaTransformList::Process(const Ref<IMediaFrame>& frame) {
    AutoLock lock(m_mutex);
    const List<Ref<IMediaTransform>> transforms = m_transforms;  // one of them may change the list
    for (const Ref<IMediaTransform>& transform : transforms) {
        transform->Process(frame);
    }
}

bool MediaTransformList::Add(const Ref<IMediaTransform>& transform) {
    AutoLock lock(m_mutex);
    // The checks go from left to right, so null and duplicates are refused before anything is
    // pushed.
    return transform && !m_transforms.Contains(transform) && m_transforms.push_back(transform);
}

bool MediaTransformList::Remove(const Ref<IMediaTransform>& transform) {
    AutoLock lock(m_mutex);
    return m_transforms.Remove(transform);
}

}
