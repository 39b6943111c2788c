/*
 * Fetches property documents as raw text from a file, from a given asset manager or from the
 * assets of an APK named by path. It also holds the path of the file that changes are written to,
 * worked out once in the constructor from the process name. Nothing is parsed here: a lookup
 * returns a list with one document, or an empty list when that place has none to offer.
 */
#include "settings/PropertySourceBuilder.h"

#include "content/JavaPackages.h"
#include "content/StreamReader.h"
#include "core/diagnostics/Trace.h"
#include "core/io/FileUtilities.h"
#include "core/io/ReplaceFile.h"
#include "core/threads/Thread.h"

namespace morvik::tilano {

namespace {

using Documents = PropertySourceBuilder::Documents;

Documents SearchFromAssetManager(const AssetManagerObject& assetManager, const String& assetPath) {
    Debug::Trace(TraceLevel::Debug,
                 "[PropertySourceBuilder] SearchFromAssetManager, apk assetManager=%p, FX_PROPERTY_XML_ASSET_PATH=%s\n",
                 assetManager.Get(), assetPath);
    StreamReader reader;
    if (!reader.ReadAsset(assetManager, PropertySourceBuilder::FX_PROPERTY_XML_ASSET_PATH)) {
        return {};
    }
    const std::string_view text = reader.GetText();
    Debug::Trace(TraceLevel::Debug, "[PropertySourceBuilder] SearchFromAssetManager, buffer=%p, length=%d\n",
                 static_cast<const void*>(text.data()), text.size());
    // Copied, because the view must not outlive the local reader it came from.
    return {std::string(text)};
}

}

PropertySourceBuilder::PropertySourceBuilder() {
    String processName;
    if (!Thread::GetProcessName(processName)) {
        Debug::Trace(TraceLevel::Error, "[PropertySourceBuilder] GetProcessName failed\n");
        // The flush path stays empty, which turns off reading and writing of that file and keeps
        // PropertyManager from starting a monitor.
        return;
    }
    // Android by default names a process after its package, which makes this the application's own
    // files folder.
    const String folder = u"/data/data/" + processName + u"/files/";
    CreateDirectoryRecursive(folder);
    m_flushDataPath = folder + FX_PROPERTY_XML_NAME;
}

Documents PropertySourceBuilder::GetPropertySources(const String& path) const {
    if (path.empty()) {
        return {};
    }
    StreamReader reader;
    if (!reader.ReadFile(path)) {
        // An unreadable or absent file still yields a document, unlike an empty path. It gives
        // SetProperty a first source to write to, whose Flush can then create the file.
        return {std::string(kEmptyDocument)};
    }
    Debug::Trace(TraceLevel::Debug, "[PropertySourceBuilder] Read setting from path: %s\n", path);
    return {std::string(reader.GetText())};
}

Documents PropertySourceBuilder::GetPropertySources(const AssetManagerObject& assetManager,
                                                    const String& assetPath) const {
    if (assetPath.empty() || !assetManager) {
        return {};
    }
    Debug::Trace(TraceLevel::Debug, "[PropertySourceBuilder] GetPropertySources, assetManager=%p, szFilepath=%s\n",
                 assetManager.Get(), assetPath);
    Documents documents = SearchFromAssetManager(assetManager, assetPath);
    if (documents.empty()) {
        Debug::Trace(TraceLevel::Debug,
                     "[PropertySourceBuilder] GetPropertySources(assetManager=%p, %s), strem buffer return NULL.\n",
                     assetManager.Get(), assetPath);
    } else {
        Debug::Trace(TraceLevel::Debug, "[PropertySourceBuilder] Read setting from assetManager=%p\n",
                     assetManager.Get());
    }
    return documents;
}

Documents PropertySourceBuilder::GetPropertySources(const ContextObject& context, const String& apkPath,
                                                    const String& assetPath) const {
    if (apkPath.empty() || assetPath.empty()) {
        return {};
    }
    const AssetManagerObject assetManager = GetAssetManagerFromApkPath(context, apkPath);
    // SearchFromAssetManager does not check for null, so a failed lookup of the APK has to be
    // caught here.
    Documents documents = assetManager ? SearchFromAssetManager(assetManager, assetPath) : Documents();
    if (documents.empty()) {
        Debug::Trace(TraceLevel::Debug,
                     "[PropertySourceBuilder] GetPropertySources(%s, %s), strem buffer return NULL.\n", apkPath,
                     assetPath);
    } else {
        Debug::Trace(TraceLevel::Debug, "[PropertySourceBuilder] Read setting from path: %s\n", apkPath);
    }
    return documents;
}

// On false, PropertySourceXml keeps its changes marked as unsaved, so a later call tries again.
bool PropertySourceBuilder::Flush(std::string_view document) const {
    if (m_flushDataPath.empty()) {
        return false;
    }
    if (!ReplaceFile(m_flushDataPath, document)) {
        Debug::Trace(TraceLevel::Debug, "[PropertySourceBuilder] Unable to open %s via FileMode::CreateNew\n",
                     m_flushDataPath);
        return false;
    }
    return true;
}

const PropertySourceBuilder& GetPropertySourceBuilder() {
    // Never deleted, because a PropertyManager destroyed late in process exit still flushes
    // through it.
    static const auto& builder = *new PropertySourceBuilder;
    return builder;
}

}
