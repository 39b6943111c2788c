/*
 * Passes requests for media items to the application's callbacks, and those for music only when
 * the theme manager does not have the id. Without callbacks such a request ends in an error trace
 * and null.
 */
#include "highlight/generator/FallbackMarshallingCallbacks.h"

#include "core/diagnostics/Trace.h"

namespace morvik::zarvo {

std::shared_ptr<zarvoapi::IMediaItem> FallbackMarshallingCallbacks::loadMediaItem(const std::string& id) const {
    return canAsk("loadMediaItem", id) ? m_application->loadMediaItem(id) : nullptr;
}

std::shared_ptr<const zarvoapi::IMusicItem> FallbackMarshallingCallbacks::loadMusicItem(const std::string& id) const {
    // Comes before `canAsk`, so that catalogue music needs no callbacks and traces no error.
    if (m_themeManager.hasMusic(id)) {
        return m_themeManager.getMusic(id);
    }
    return canAsk("loadMusicItem", id) ? m_application->loadMusicItem(id) : nullptr;
}

bool FallbackMarshallingCallbacks::canAsk(const char* operation, const std::string& id) const {
    if (!m_application) {
        Debug::Trace(TraceLevel::Error, "FallbackMarshallingCallbacks::%s id=%s *ERROR* No Callbacks! this=%p\n",
                     operation, id, this);
    }
    return m_application != nullptr;
}

}
