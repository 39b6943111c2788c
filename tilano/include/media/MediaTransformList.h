#pragma once

#include "core/containers/List.h"
#include "core/threads/Mutex.h"
#include "media/IMediaTransform.h"

namespace morvik::tilano {

// Several transforms as one, in the order in which they were added. Any thread.
class MediaTransformList : public IMediaTransform {
public:
    void Process(const Ref<IMediaFrame>& frame) override;
    // False when it is in the list already.
    virtual bool Add(const Ref<IMediaTransform>& transform);
    // False when it is not in the list.
    virtual bool Remove(const Ref<IMediaTransform>& transform);

private:
    Mutex m_mutex;
    List<Ref<IMediaTransform>> m_transforms;
};

}
