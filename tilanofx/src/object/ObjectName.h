#pragma once

#include "core/text/StringEncoded.h"
#include "core/threads/Mutex.h"

namespace morvik::fx {

// An object's name. Any thread may read it while another changes it, and neither waits for a frame.
class ObjectName {
public:
    String Get() const {
        const AutoMutex lock(m_mutex);
        return m_name;
    }
    void Set(const String& name) {
        const AutoMutex lock(m_mutex);
        m_name = name;
    }

private:
    mutable Mutex m_mutex;  // nothing else is taken under it
    String m_name = u"";
};

}
