#pragma once

#include "highlight/api/IScript.h"
#include "highlight/script/HighlightInfo.h"
#include "highlight/script/ScriptEvents.h"
#include "highlight/session/ZarvoSession.h"

namespace morvik::zarvo {

// The timed description of one highlight: which of the theme's segments and transitions show which media when, and
// when the music, the moving layer and the end plate run. Each list is in the order of its start times.
// Only updateForTrimmedMedia changes it; until then any thread may read it.
class Script final : public zarvoapi::IScript {
    struct Key {};

public:
    using HighlightInfo = zarvo::HighlightInfo;
    using AudioEvent = zarvo::AudioEvent;
    using BrandingEvent = zarvo::BrandingEvent;
    using GlobalMotionEvent = zarvo::GlobalMotionEvent;
    using ContentEvent = zarvo::ContentEvent;
    using MediaItemContentSelection = zarvo::MediaItemContentSelection;

    // What is in force at one time. Each may be null, and lives as long as the script.
    struct ScriptEvent {
        const AudioEvent* audioEvent = nullptr;
        const BrandingEvent* brandingEvent = nullptr;
        const GlobalMotionEvent* globalMotionEvent = nullptr;
        const ContentEvent* contentEvent = nullptr;
    };

    // The last content event, an END, gives the length. Empty when there is none.
    static std::shared_ptr<Script> CreateScript(HighlightInfo highlightInfo, std::vector<AudioEvent> audioEvents,
                                                std::vector<BrandingEvent> brandingEvents,
                                                std::vector<GlobalMotionEvent> globalMotionEvents,
                                                std::vector<ContentEvent> contentEvents, zarvoapi::MediaList mediaItems,
                                                std::vector<MediaItemContentSelection> selections);
    // From the parsed text of `serialize`. Empty, with a trace, when it is not a script or names what is not known.
    static std::shared_ptr<Script> CreateScript(const Json::Value& json, const ThemeManager& themeManager,
                                                const zarvoapi::IMarshallingCallbacks& callbacks);

    explicit Script(Key) {}

    // The same highlight with its theme root and end plate loaded anew, so that a second player can have it.
    // Waits for the render thread. Empty when one of them does not load again.
    std::shared_ptr<Script> CopyWithOwnScenes() const;

    uint32_t getPlaybackTimeMs() override { return m_scriptLengthMs; }
    std::string serialize() const override;
    std::shared_ptr<const zarvoapi::IMusicItem> getMusicItem() const override { return m_highlightInfo.musicItem; }
    unsigned getMediaItemContentSelectionCount() const override;
    std::string getMediaItemContentSelectionId(unsigned index) const override;
    uint32_t getMediaItemContentSelectionStartMs(unsigned index) const override;
    uint32_t getMediaItemContentSelectionDurationMs(unsigned index) const override;
    void updateForTrimmedMedia() override;

    const HighlightInfo& getHighlightInfo() const { return m_highlightInfo; }
    float getMediaVolumePercentage() const { return m_highlightInfo.mediaVolumePercentage; }
    std::string getTitle() const { return m_highlightInfo.title; }
    std::shared_ptr<Theme> getTheme() const { return m_highlightInfo.theme; }
    // Empty for a stored script whose root did not load.
    std::shared_ptr<ThemeRoot> getThemeRoot() const { return m_highlightInfo.themeRoot; }
    // May be null even when the script uses the end plate.
    Ref<fx::FxScene> getEndPlateScene() const { return m_highlightInfo.endPlateScene; }
    bool useEndPlate() const { return m_highlightInfo.useEndPlate; }
    const zarvoapi::MediaList& getMediaItems() const { return m_mediaItems; }

    const std::vector<AudioEvent>& getAudioEvents() const { return m_audioEvents; }
    const std::vector<BrandingEvent>& getBrandingEvents() const { return m_brandingEvents; }
    const std::vector<GlobalMotionEvent>& getGlobalMotionEvents() const { return m_globalMotionEvents; }
    const std::vector<ContentEvent>& getContentEvents() const { return m_contentEvents; }

    // The last event that has started by that time, even if it has ended; null before the first.
    const AudioEvent* getAudioEvent(uint32_t timeMs) const;
    const BrandingEvent* getBrandingEvent(uint32_t timeMs) const;
    const GlobalMotionEvent* getGlobalMotionEvent(uint32_t timeMs) const;
    const ContentEvent* getContentEvent(uint32_t timeMs) const;
    ScriptEvent getScriptEvent(uint32_t timeMs) const;

private:
    void deserialize(const Json::Value& json, const ThemeManager& themeManager,
                     const zarvoapi::IMarshallingCallbacks& callbacks);
    const MediaItemContentSelection* findSelection(unsigned index) const;

    const std::shared_ptr<ZarvoSession> m_session = ZarvoSession::GetSession();
    HighlightInfo m_highlightInfo;
    std::vector<AudioEvent> m_audioEvents;
    std::vector<BrandingEvent> m_brandingEvents;
    std::vector<GlobalMotionEvent> m_globalMotionEvents;
    std::vector<ContentEvent> m_contentEvents;
    uint32_t m_scriptLengthMs = 0;
    zarvoapi::MediaList m_mediaItems;
    std::vector<MediaItemContentSelection> m_mediaItemContentSelections;
};

}
