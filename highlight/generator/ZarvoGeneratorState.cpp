// A generator to and from its state text, and from the text of a script.

#include "core/diagnostics/Trace.h"
#include "highlight/generator/FallbackMarshallingCallbacks.h"
#include "highlight/generator/ZarvoGenerator.h"
#include "highlight/script/Script.h"
#include "highlight/script/StoredMedia.h"
#include "highlight/theme/JsonText.h"
#include "highlight/theme/ThemeManager.h"

namespace morvik::zarvo {

namespace {

// The json is fit for use only when this returns true; otherwise the parser's errors have been
// traced.
bool Parse(const std::string& text, Json::Value& json) {
    std::string errors;
    if (!ParseJsonText(text, json, errors)) {
        Debug::Trace(TraceLevel::Error, "%s\n", errors);
        return false;
    }
    return true;
}

}

std::string ZarvoGenerator::serialize() const {
    Json::Value json;
    // A reference into json, so what is filled in below ends up in the text.
    Json::Value& state = json["zarvoGenerator"];
    state["serializationVersion"] = SerializationVersion;
    state["highlightInfo"] = m_highlightInfo.serialize();
    // The one flag that is stored. Full video and the thumbnail settings have to be set again on a
    // restored generator.
    state["generatorFlags"]["randomizeVideoStart"] = m_flags.randomizeVideoStart;
    // Only ids are written, so reading the state back depends on callbacks that can load the
    // items.
    state["mediaItemIds"] = SerializeMediaIds(m_media);
    // Lets a restored generator go on with the same draws.
    state["randomNumberGenerator"] = m_random.serialize();
    return WriteJsonText(json);
}

bool ZarvoGenerator::deserialize(const std::string& state, const Callbacks& callbacks) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::deserialize()\n");
    Debug::Trace(TraceLevel::Debug, "serializedState=%s\n", state);
    Json::Value json;
    if (!Parse(state, json)) {
        return false;
    }
    // JsonCpp throws when a value has the wrong type, for example when asString meets an object;
    // this turns that into a plain failure.
    try {
        const FallbackMarshallingCallbacks fallback(*m_themeManager, callbacks.get());
        // The const operator gives a null value for a missing key instead of adding it. A text
        // without this key therefore fails at the version check.
        return readState(std::as_const(json)["zarvoGenerator"], fallback);
    } catch (const std::exception& error) {
        Debug::Trace(TraceLevel::Error, "Failed to parse json: error:%s\n", error.what());
        return false;
    }
}

bool ZarvoGenerator::readState(const Json::Value& state, const zarvoapi::IMarshallingCallbacks& callbacks) {
    // The order matters: a wrong version stops before anything has changed, while a failure in the
    // highlight info comes after m_media has been replaced.
    if (state["serializationVersion"] != SerializationVersion || !loadMediaList(state["mediaItemIds"], callbacks) ||
        !m_highlightInfo.deserialize(state["highlightInfo"], *m_themeManager, callbacks)) {
        return false;
    }
    // Only the shuffler is told. Going through useThemeInternal could draw another music variant
    // over the stored one.
    m_themeShuffler.setStartTheme(m_highlightInfo.theme->getUri());
    m_flags.randomizeVideoStart = state["generatorFlags"]["randomizeVideoStart"].asBool();
    m_random = RandomGenerator(state["randomNumberGenerator"].asString());
    return true;
}

bool ZarvoGenerator::loadMediaList(const Json::Value& ids, const zarvoapi::IMarshallingCallbacks& callbacks) {
    StoredMedia stored(callbacks);
    // Gathered apart, so that one id that cannot be loaded leaves m_media as it was.
    zarvoapi::MediaList media;
    for (const Json::Value& id : ElementsOf(ids)) {
        media.push_back(stored.load(id.asString()));
        if (!media.back()) {
            Debug::Trace(TraceLevel::Error, "NULL item from loadMediaItem %s\n", id.asString());
            return false;
        }
    }
    m_media = std::move(media);
    return true;
}

std::shared_ptr<zarvoapi::IScript> ZarvoGenerator::initializeFromScript(const std::string& scriptText,
                                                                        const Callbacks& callbacks) {
    Debug::Trace(TraceLevel::Debug, "ZarvoGenerator::initializeFromScript()\n");
    Debug::Trace(TraceLevel::Debug, "scriptText=%s\n", scriptText);
    Json::Value json;
    if (!Parse(scriptText, json)) {
        return nullptr;
    }
    const FallbackMarshallingCallbacks fallback(*m_themeManager, callbacks.get());
    const std::shared_ptr<Script> script = Script::CreateScript(json, *m_themeManager, fallback);
    // Media and highlight info are taken over together or not at all. The flags and the random
    // state are not part of this and stay the generator's own.
    if (script) {
        m_media = script->getMediaItems();
        m_highlightInfo = script->getHighlightInfo();
        m_themeShuffler.setStartTheme(m_highlightInfo.theme->getUri());
    }
    return script;
}

}
