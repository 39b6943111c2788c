/*
 * Turns names into paths below the loader's folder, and reads JSON through whichever loadFile the
 * derived class has. Scenes and libraries go through getContentPath, which fixes the variant;
 * plain files go through getCandidates.
 */
#include "highlight/theme/FileLoader.h"

#include "core/diagnostics/Trace.h"
#include "core/io/Path.h"
#include "highlight/theme/JsonText.h"

namespace morvik::zarvo {

std::string getPlatformNormalizedTlnFilename(std::string name) {
    // The bare ".tln" must come last, since the others end in it too: tried first, it would turn
    // "root.ios.tln" into "root.ios.android.tln".
    for (const std::string_view suffix : {".ios.tln", ".android.tln", ".uncompressed.tln", ".tln"}) {
        if (name.ends_with(suffix)) {
            name.resize(name.size() - suffix.size());
            break;
        }
    }
    return name + ".android.tln";
}

std::string FileLoader::getFilename(const std::string& name) const {
    return concatDirectory(name).ToStdString();
}

bool FileLoader::parseJson(const std::string& name, Json::Value& value) const {
    tilano::StreamReader reader;
    if (!loadFile(name, reader)) {
        Debug::Trace(TraceLevel::Error, "Failed to load json file: \"%s\"\n", getFilename(name));
        return false;
    }
    const std::string_view text = reader.GetText();
    std::string errors;
    // Parses only up to the first zero byte. Without one, find gives npos and substr keeps the
    // whole text.
    if (!ParseJsonText(text.substr(0, text.find('\0')), value, errors)) {
        traceJsonError(name, errors);
        return false;
    }
    return true;
}

void FileLoader::traceJsonError(const std::string& name, const std::string& error) const {
    Debug::Trace(TraceLevel::Error, "Failed to parse json: file:%s, error:%s\n", getFilename(name), error);
}

String FileLoader::concatDirectory(const std::string& name) const {
    return ConcatenatePaths(m_folder, name);
}

// In the folder "themes/neon", "root.ios.tln" gives "themes/neon/root.android.tln".
String FileLoader::getContentPath(const std::string& name) const {
    return concatDirectory(getPlatformNormalizedTlnFilename(name));
}

tilano::DefaultFilenameGenerator FileLoader::getCandidates(const std::string& name) const {
    tilano::DefaultFilenameGenerator candidates;
    candidates.Initialize(concatDirectory(name));
    return candidates;
}

}
