/*
 * Holds what the caller has chosen for a highlight and turns it into scripts. The setters only
 * change members; a change of theme or media also draws a new music variant, unless the caller has
 * set music. Each render goes through prepareRun, which packs the present choices into a
 * GeneratorCore, and that run then works under the host lock, either waited for or posted. Setters
 * called after a render was posted therefore do not alter it.
 */
#include "highlight/generator/ZarvoGenerator.h"

#include "core/diagnostics/Trace.h"
#include "highlight/generator/GeneratorCore.h"
#include "highlight/generator/Shuffle.h"
#include "highlight/theme/ThemeManager.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"

#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <random>
#include <stdexcept>

namespace zarvoapi {

// Only our own ThemeManager will do: the cast gives null for any other kind and for a null
// pointer, and then there is no generator.
std::shared_ptr<IGenerator> IGenerator::New(const std::shared_ptr<IThemeManager>& themeManager) {
    const auto ours = std::dynamic_pointer_cast<morvik::zarvo::ThemeManager>(themeManager);
    return ours ? std::make_shared<morvik::zarvo::ZarvoGenerator>(ours) : nullptr;
}

std::shared_ptr<IGenerator> IGenerator::RestoreGenerator(const std::string& state,
                                                         const std::shared_ptr<const IMarshallingCallbacks>& callbacks,
                                                         const std::shared_ptr<IThemeManager>& themeManager) {
    // The static cast holds because New makes nothing but a ZarvoGenerator or null. A generator
    // that fails to read its state is dropped here, so the caller never sees it half read.
    const auto generator = std::static_pointer_cast<morvik::zarvo::ZarvoGenerator>(New(themeManager));
    return generator && generator->deserialize(state, callbacks) ? generator : nullptr;
}

}

namespace morvik::zarvo {

namespace {

// Keeps the script of a render that is waited for.
struct RenderListener final : zarvoapi::IScriptRenderListener {
    void onRenderComplete(std::shared_ptr<zarvoapi::IScript> rendered) override { script = std::move(rendered); }
    // The script stays empty after an error, which is how renderToScript comes to return null.
    void onError(const std::string& message) override { Debug::Trace(TraceLevel::Error, "%s\n", message); }

    std::shared_ptr<zarvoapi::IScript> script;
};

// The C library draws the same numbers in every process until it is seeded.
long DrawFromCLibrary() {
    static std::once_flag seeded;
    // Done once even when several threads come here together, since a second seeding would restart
    // the sequence.
    std::call_once(seeded, [] { srand48(std::random_device()()); });
    return lrand48();
}

}

// The manager must not be null, as its themes are read right here. The shuffler draws from
// m_random during construction, so that member has to exist before it.
ZarvoGenerator::ZarvoGenerator(std::shared_ptr<const ThemeManager> themeManager)
    : m_themeManager(std::move(themeManager)), m_themeShuffler(m_themeManager->getThemes(), m_random) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::ZarvoGenerator()\n");
}

ZarvoGenerator::~ZarvoGenerator() {
    // The key is the one that renderToScriptAsync posts under. A posted job holds its own run and
    // listener and does not refer to the generator.
    fx::FxHost::Instance().CancelOperations(this);
}

// ---- The theme

void ZarvoGenerator::useTheme(const std::shared_ptr<zarvoapi::ITheme>& theme) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::useTheme()\n");
    if (theme) {
        Debug::Trace(TraceLevel::Debug, "theme URI : %s\n", theme->getUri());
        Debug::Trace(TraceLevel::Debug, "theme title : %s\n", theme->getTitle());
        // Moves the shuffler along, so that shuffleTheme goes on from the theme chosen here.
        m_themeShuffler.setStartTheme(theme->getUri());
    }
    // A null theme, or one that is not our Theme, arrives as null; music and volume then stay as
    // they are.
    useThemeInternal(std::dynamic_pointer_cast<Theme>(theme));
}

std::string ZarvoGenerator::shuffleTheme() {
    std::shared_ptr<Theme> theme = m_themeShuffler.next();
    if (!theme) {
        return "";
    }
    // The zero theme is passed over by one more step. If it is the only theme, that step comes
    // back to it and it is used after all.
    if (theme->isZeroTheme()) {
        theme = m_themeShuffler.next();
    }
    useThemeInternal(theme);
    return theme->getUri();
}

void ZarvoGenerator::useThemeInternal(std::shared_ptr<Theme> theme) {
    if (theme != m_highlightInfo.theme) {
        m_highlightInfo.themeRoot = nullptr;  // a stored script's, which is of no other theme
    }
    // Has to be set before the two calls below, which read the theme from m_highlightInfo.
    m_highlightInfo.theme = std::move(theme);
    pickThemeMusicVariant();
    updateMediaVolumeSetting();
}

// ---- The media

void ZarvoGenerator::setMediaList(const zarvoapi::MediaList& mediaList) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::setMediaList()\n");
    Debug::Trace(TraceLevel::Debug, "mediaList.size() = %u\n", mediaList.size());
    // Both checks come before the assignment, so after a throw the former list is still in place.
    // A list of exactly the maximum size is accepted.
    if (mediaList.size() > MAX_MEDIA_LIST_SIZE) {
        Debug::Trace(TraceLevel::Error, "%d media items supplied, max allowed is %d\n", mediaList.size(),
                     MAX_MEDIA_LIST_SIZE);
        throw std::invalid_argument("ZarvoGenerator::setMediaList() - too many items");
    }
    // Items are dereferenced without a check later on, for example in getMediaItem.
    if (std::ranges::find(mediaList, nullptr) != mediaList.end()) {
        throw std::invalid_argument("ZarvoGenerator::setMediaList() - null item");
    }
    m_media = mediaList;
    // Needed here because no variant is drawn while the list is empty, as when the theme was set
    // before the media.
    pickThemeMusicVariant();
    m_flags.randomizeVideoStart = false;
}

void ZarvoGenerator::clearMediaItemList() {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::clearMediaItemList()\n");
    m_media.clear();
}

void ZarvoGenerator::getMediaList(zarvoapi::MediaList& mediaList) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::getMediaList()\n");
    mediaList = m_media;
}

unsigned ZarvoGenerator::getMediaItemCount() const {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::getMediaItemCount(); returning %u\n", m_media.size());
    return m_media.size();
}

std::shared_ptr<zarvoapi::IMediaItem> ZarvoGenerator::getMediaItem(unsigned index) const {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::getMediaItem(%u)\n", index);
    if (index >= m_media.size()) {
        return nullptr;
    }
    const auto& item = m_media[index];
    Debug::Trace(TraceLevel::Debug, "item->getId()=%s\n", item->getId());
    Debug::Trace(TraceLevel::Debug, "item->getFilename()=%s\n", item->getFilename());
    return item;
}

void ZarvoGenerator::shuffleMedia(bool keepFirst, bool keepLast) {
    constexpr size_t kFewestToKeepEnds = 3;

    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::shuffleMedia(%i, %i)\n", keepFirst, keepLast);
    std::span moving(m_media);
    // With fewer than three items both flags are ignored, since keeping two ends would leave
    // nothing to move. With five items and both flags set, only those at 1, 2 and 3 change places.
    if (m_media.size() >= kFewestToKeepEnds) {
        moving = moving.subspan(keepFirst ? 1 : 0);
        moving = moving.first(moving.size() - (keepLast ? 1 : 0));
    }
    // Not from our own sequence: a state keeps the order itself.
    Shuffle(moving, [](size_t count) { return DrawFromCLibrary() % count; });
    pickThemeMusicVariant();
    // Stays set until setMediaList clears it, and is kept in the stored state.
    m_flags.randomizeVideoStart = true;
}

// ---- The music and the other settings

void ZarvoGenerator::setMusic(std::shared_ptr<const zarvoapi::IMusicItem> musicItem) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::setMusic(IMusicItem)\n");
    if (musicItem) {
        Debug::Trace(TraceLevel::Debug, "musicItem->getId()=%s\n", musicItem->getId());
        Debug::Trace(TraceLevel::Debug, "musicItem->getFilename()=%s\n", musicItem->getFilename());
        Debug::Trace(TraceLevel::Debug, "musicItem->getStartTimeMs()=%u\n", musicItem->getStartTimeMs());
        Debug::Trace(TraceLevel::Debug, "musicItem->getEndTimeMs()=%u\n", musicItem->getEndTimeMs());
    }
    // A null item counts as a choice too: the theme's music does not return until
    // restoreDefaultThemeMusic.
    m_highlightInfo.usingCustomMusic = true;
    m_highlightInfo.musicItem = std::move(musicItem);
}

void ZarvoGenerator::restoreDefaultThemeMusic() {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::restoreDefaultThemeMusic()\n");
    // Each mark of a personal choice must be cleared before the call that follows it, or that call
    // would leave the setting alone. A volume set by the caller is given up here as well.
    m_highlightInfo.usingCustomMusic = false;
    pickThemeMusicVariant();
    m_highlightInfo.mediaVolumeIsUserSpecified = false;
    updateMediaVolumeSetting();
}

// The person's own choice stays.
void ZarvoGenerator::pickThemeMusicVariant() {
    if (m_highlightInfo.usingCustomMusic || !m_highlightInfo.theme || m_media.empty()) {
        return;
    }
    const zarvoapi::MusicList& variants = m_highlightInfo.theme->getMusicItems();
    // An empty list has no valid index, so nothing is drawn for it. Otherwise each call moves
    // m_random on, and with it what later draws give.
    m_highlightInfo.musicItem = variants.empty() ? nullptr : variants[m_random.next(variants.size())];
}

// Under a theme's music the videos are silent.
void ZarvoGenerator::updateMediaVolumeSetting() {
    if (m_highlightInfo.theme && !m_highlightInfo.mediaVolumeIsUserSpecified) {
        // The value is a fraction in spite of its name: 1.0f for the zero theme, 0.0f for the
        // others.
        m_highlightInfo.mediaVolumePercentage = m_highlightInfo.theme->isZeroTheme() ? 1.0f : 0.0f;
    }
}

void ZarvoGenerator::setMediaVolumePercentage(float volume) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::setMediaVolumePercentage(%f)\n", volume);
    m_highlightInfo.mediaVolumePercentage = volume;
    // From now on a change of theme leaves the volume as it is.
    m_highlightInfo.mediaVolumeIsUserSpecified = true;
}

void ZarvoGenerator::setTitle(const std::string& title) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::setTitle(%s)\n", title);
    m_highlightInfo.title = title;
}

void ZarvoGenerator::setEnableInsertVideoThumbnails(bool enable, const std::string& folder) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::setEnableInsertVideoThumbnails()\n");
    m_flags.insertVideoThumbnails = enable;
    m_flags.thumbnailFolder = folder;
}

// ---- Rendering

// On the caller's thread, so that writing stills holds up no film that is playing.
std::shared_ptr<GeneratorCore> ZarvoGenerator::prepareRun() {
    m_random.next();  // the run draws from a copy: without this the next one would give the same script
    return std::make_shared<GeneratorCore>(m_media, m_random, m_highlightInfo, m_themeManager, m_flags);
}

std::shared_ptr<zarvoapi::IScript> ZarvoGenerator::renderToScript() {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::renderToScript()\n");
    const std::shared_ptr<GeneratorCore> run = prepareRun();
    RenderListener listener;
    // The listener lives on this stack and is captured by reference, which works only because the
    // call waits for the render to end.
    fx::CallAndWait(fx::Rule::HostLock, [&] { run->renderToScript(listener); });
    return listener.script;
}

void ZarvoGenerator::renderToScriptAsync(std::shared_ptr<zarvoapi::IScriptRenderListener> listener) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::renderToScriptAsync()\n");
    // Leaves before prepareRun, so a call without a listener uses up no random number.
    if (!listener) {
        return;
    }
    // The capture calls prepareRun now, on this thread, and not when the job runs. Run and
    // listener are held by shared pointers, so both last until the job is gone.
    const auto render = [run = prepareRun(), listener] { renderToScriptAsyncInternal(*run, *listener); };
    fx::Post(fx::Rule::HostLock, render, /*key=*/this);
}

void ZarvoGenerator::renderToScriptAsyncInternal(GeneratorCore& run, zarvoapi::IScriptRenderListener& listener) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::renderToScriptAsyncInternal()\n");
    run.renderToScript(listener);
}

}
