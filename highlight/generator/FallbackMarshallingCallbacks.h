#pragma once

#include "highlight/api/IMarshallingCallbacks.h"
#include "highlight/api/IThemeManager.h"

namespace morvik::zarvo {

// Looks for music in the catalogue before it asks the application, which may have given no callbacks at all.
// It borrows both, for the reading of one text.
class FallbackMarshallingCallbacks final : public zarvoapi::IMarshallingCallbacks {
public:
    FallbackMarshallingCallbacks(const zarvoapi::IThemeManager& themeManager,
                                 const zarvoapi::IMarshallingCallbacks* application)
        : m_themeManager(themeManager), m_application(application) {}

    std::shared_ptr<zarvoapi::IMediaItem> loadMediaItem(const std::string& id) const override;
    std::shared_ptr<const zarvoapi::IMusicItem> loadMusicItem(const std::string& id) const override;

private:
    bool canAsk(const char* operation, const std::string& id) const;

    const zarvoapi::IThemeManager& m_themeManager;
    const zarvoapi::IMarshallingCallbacks* const m_application;
};

}
