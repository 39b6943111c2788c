/*
 * Declares the generator behind IGenerator. Theme, media, music and flags are set in any order,
 * then rendered as often as wanted, or written to a text and read back. Its members are built in
 * the order they are declared, and some need those above them.
 */
#pragma once

#include "highlight/api/IGenerator.h"
#include "highlight/generator/GeneratorFlags.h"
#include "highlight/generator/ThemeShuffler.h"
#include "highlight/script/HighlightInfo.h"

namespace morvik::zarvo {

// Enough here, where the class is named only through a pointer and a reference.
class GeneratorCore;

// The choices for one highlight, and the random state that makes it repeatable. Each render hands copies of them to a
// GeneratorCore on the render thread; everything else runs on the caller's, one thread at a time.
class ZarvoGenerator final : public zarvoapi::IGenerator {
public:
    using Callbacks = std::shared_ptr<const zarvoapi::IMarshallingCallbacks>;

    // Written into each state and compared for equality on reading, so a change makes all states
    // stored before unreadable.
    static constexpr char SerializationVersion[] = "1.0";

    explicit ZarvoGenerator(std::shared_ptr<const ThemeManager> themeManager);
    ~ZarvoGenerator() override;

    void useTheme(const std::shared_ptr<zarvoapi::ITheme>& theme) override;
    std::string shuffleTheme() override;

    void setMediaList(const zarvoapi::MediaList& mediaList) override;
    void clearMediaItemList() override;
    void getMediaList(zarvoapi::MediaList& mediaList) override;
    unsigned getMediaItemCount() const override;
    std::shared_ptr<zarvoapi::IMediaItem> getMediaItem(unsigned index) const override;
    // The same limit that setMediaList enforces by throwing.
    unsigned getMaxMediaListSize() const override { return MAX_MEDIA_LIST_SIZE; }
    void shuffleMedia(bool keepFirst, bool keepLast) override;

    void setMusic(std::shared_ptr<const zarvoapi::IMusicItem> musicItem) override;
    void restoreDefaultThemeMusic() override;
    void setMediaVolumePercentage(float volume) override;
    void setTitle(const std::string& title) override;
    void setUseFullVideo(bool useFullVideo) override { m_flags.useFullVideo = useFullVideo; }
    void setEnableInsertVideoThumbnails(bool enable, const std::string& folder) override;

    std::shared_ptr<zarvoapi::IScript> renderToScript() override;
    void renderToScriptAsync(std::shared_ptr<zarvoapi::IScriptRenderListener> listener) override;

    // ---- Stored texts (ZarvoGeneratorState.cpp)

    std::string serialize() const override;
    // After a failure the generator is half read, and good for nothing.
    bool deserialize(const std::string& state, const Callbacks& callbacks);
    // Gives null and leaves the choices untouched when no script can be made from the text.
    std::shared_ptr<zarvoapi::IScript> initializeFromScript(const std::string& scriptText,
                                                            const Callbacks& callbacks) override;

private:
    // The common way in for useTheme and shuffleTheme; it also brings music and volume into line
    // with the theme.
    void useThemeInternal(std::shared_ptr<Theme> theme);
    void pickThemeMusicVariant();
    void updateMediaVolumeSetting();

    std::shared_ptr<GeneratorCore> prepareRun();
    // Static, so that a posted render cannot reach the generator's members while the caller
    // changes them.
    static void renderToScriptAsyncInternal(GeneratorCore& run, zarvoapi::IScriptRenderListener& listener);

    bool readState(const Json::Value& state, const zarvoapi::IMarshallingCallbacks& callbacks);
    bool loadMediaList(const Json::Value& ids, const zarvoapi::IMarshallingCallbacks& callbacks);

    const std::shared_ptr<ZarvoSession> m_session = ZarvoSession::GetSession();
    const std::shared_ptr<const ThemeManager> m_themeManager;
    // Must stay above m_themeShuffler, whose constructor draws the order of the themes from it.
    RandomGenerator m_random;
    ThemeShuffler m_themeShuffler;
    zarvoapi::MediaList m_media;
    HighlightInfo m_highlightInfo;
    GeneratorFlags m_flags;
};

}
