#pragma once

#include "highlight/api/Export.h"
#include "highlight/api/IMarshallingCallbacks.h"
#include "highlight/api/IScriptRenderListener.h"
#include "highlight/api/IThemeManager.h"

namespace zarvoapi {

// Keeps what a person has chosen for one highlight, and renders scripts from it. One thread at a time may call it.
class IGenerator {
public:
    static constexpr unsigned MAX_MEDIA_LIST_SIZE = 100;

    // Empty unless the theme manager is one that IThemeManager::New made. Throws std::runtime_error, as
    // RestoreGenerator does, when the system has no random numbers to give, since no file can be opened.
    ZARVO_API static std::shared_ptr<IGenerator> New(const std::shared_ptr<IThemeManager>& themeManager);
    // From the text of `serialize`; empty when that cannot be read, or names a theme or an item that is not known.
    ZARVO_API static std::shared_ptr<IGenerator> RestoreGenerator(
        const std::string& state, const std::shared_ptr<const IMarshallingCallbacks>& callbacks,
        const std::shared_ptr<IThemeManager>& themeManager);

    virtual ~IGenerator() = default;

    // Reads a stored script and takes its theme, music, media, title and volume over. Empty when it cannot be read.
    // Before another render, call setUseFullVideo, setEnableInsertVideoThumbnails and, for no music, setMusic anew.
    virtual std::shared_ptr<IScript> initializeFromScript(
        const std::string& scriptText, const std::shared_ptr<const IMarshallingCallbacks>& callbacks) = 0;

    virtual void useTheme(const std::shared_ptr<ITheme>& theme) = 0;

    // Throws std::invalid_argument, and changes nothing, for more than MAX_MEDIA_LIST_SIZE items or an empty one.
    virtual void setMediaList(const MediaList& mediaList) = 0;
    virtual void clearMediaItemList() = 0;
    virtual void getMediaList(MediaList& mediaList) = 0;
    virtual unsigned getMediaItemCount() const = 0;
    virtual std::shared_ptr<IMediaItem> getMediaItem(unsigned index) const = 0;

    // It stays when the theme changes. An empty pointer gives a highlight without music.
    virtual void setMusic(std::shared_ptr<const IMusicItem> musicItem) = 0;
    // Also gives the videos' volume back to the theme.
    virtual void restoreDefaultThemeMusic() = 0;
    // Of the videos' own sound, from 0 to 1.
    virtual void setMediaVolumePercentage(float volume) = 0;
    virtual void setTitle(const std::string& title) = 0;

    // Waits for the render thread. Empty on failure. Each render gives another script.
    virtual std::shared_ptr<IScript> renderToScript() = 0;
    // The listener is not called once the generator is gone.
    virtual void renderToScriptAsync(std::shared_ptr<IScriptRenderListener> listener) = 0;

    // The first and the last are kept only in a list of three or more. Until the next setMediaList, videos start at
    // random places.
    virtual void shuffleMedia(bool keepFirst, bool keepLast) = 0;
    // Videos play whole, and whatever would come after three minutes is left out.
    virtual void setUseFullVideo(bool useFullVideo) = 0;
    // Goes on to another theme and returns its URI, which is empty when there are no themes.
    virtual std::string shuffleTheme() = 0;

    virtual unsigned getMaxMediaListSize() const = 0;
    // JSON text for RestoreGenerator, whose generator goes on to render the same scripts. It leaves out
    // setUseFullVideo, setEnableInsertVideoThumbnails and, for no music, setMusic, which have to be called again.
    virtual std::string serialize() const = 0;
    // A video that follows a video is announced by its first frame, which is written into that folder. An empty one
    // turns this off.
    virtual void setEnableInsertVideoThumbnails(bool enable, const std::string& folder) = 0;
};

}
