/*
 * Finds timelines, asset managers and strings by asking a Java worker, and remembers the answers
 * that are costly to get. CreateResourceAccessWrapper sets up the worker; AddAssetPath registers
 * further packages, which are searched from the newest to the oldest. A file lookup goes from the
 * file to an asset path, from there to a package name, and from the name to an asset manager.
 * LoadTimeline tries the application's own package before that lookup. One mutex guards the
 * worker, the package list and the caches, and methods that hold it call others that lock it
 * again, so it has to be recursive.
 */
#include "view/FxResourceManager.h"

#include "content/Loading.h"
#include "core/diagnostics/Trace.h"
#include "core/io/FileUtilities.h"
#include "core/io/Path.h"
#include "jni/JObject.h"
#include "scene/timeline/Timeline.h"

namespace morvik::fx {

using tilano::AssetManagerObject;
using tilano::Timeline;

namespace {

Ref<Timeline> LoadFromOwnPackage(const String& path, const AssetManagerObject& assets, bool prepare, bool applyLayout) {
    if (Ref<Timeline> timeline = tilano::LoadTimeline(path, assets, prepare, applyLayout)) {
        return timeline;
    }
    // The exact name comes first, so the lower-case one is only a second chance. With
    // "Ui/Main.XML" that is "Ui/main.xml"; a name that is in lower case already is not tried
    // twice.
    const String lowerCase = FxResourceManager::WithLowerCaseName(path);
    return lowerCase == path ? nullptr : tilano::LoadTimeline(lowerCase, assets, prepare, applyLayout);
}

}

FxResourceManager* FxResourceManager::GetResourceManager() {
    // The reference is allocated and never released, so the manager outlives all static objects
    // and callers need not hold it.
    static const auto& manager = *new Ref(new FxResourceManager);
    return manager;
}

void FxResourceManager::CreateResourceAccessWrapper(const tilano::ContextObject& context) {
    Debug::Trace(TraceLevel::Debug, "[FxResourceManager]: CreateResourceAccessWrapper, jcontext=%p\n", context.Get());
    AutoLock lock(m_mutex);
    if (m_resourceWorker.IsSet()) {
        Debug::Trace(TraceLevel::Warning,
                     "[FxResourceManager]: CreateResourceAccessWrapper, previous m_resourceWorker=%p and resource "
                     "manager will be reset\n",
                     m_resourceWorker.Get());
    }
    // Registered packages go too, so they have to be added after this call and not before it.
    Reset();
    m_resourceWorker = tilano::ResourceAccessWrapper.NewInstance(context);
    // With the old name left in place, choosing the same package again would return early and the
    // new worker would never be told.
    m_packageName = String();  // the new worker has not heard of it
    UpdateResourcesWithPackageName(context.Call<String>("getPackageName"));
}

void FxResourceManager::Reset() {
    Debug::Trace(TraceLevel::Debug,
                 "[FxResourceManager]: Reset, release resource worker and reset asset path information.\n");
    AutoLock lock(m_mutex);
    m_resourceWorker = {};
    m_assetPaths.clear();
    m_packageNames.RemoveAll();
    m_fileAssetPaths.RemoveAll();
}

bool FxResourceManager::HasWorker_Locked(TraceLevel::Enum level, const char* operation) const {
    if (!m_resourceWorker.IsSet()) {
        Debug::Trace(level, "[FxResourceManager]: %s, m_resourceWorker not exist\n", operation);
    }
    return m_resourceWorker.IsSet();
}

bool FxResourceManager::AddAssetPath(const String& path, int* cookie) {
    AutoLock lock(m_mutex);
    Debug::Trace(TraceLevel::Debug, "[FxResourceManager]: AddAssetPath, path=%s\n", path);
    if (path.empty()) {
        return false;
    }
    // The place is the index plus one, so 0 means that the path is new. Adding "a" and "b" gives 1
    // and 2, and adding "a" again gives 1 without moving it to the end.
    int place = m_assetPaths.IndexOf(path) + 1;
    if (place > 0) {
        Debug::Trace(TraceLevel::Debug, "[FxResourceManager]: AddAssetPath, assset path exist cookie=%d\n", place);
    } else {
        m_assetPaths.push_back(path);
        // A file that was found in an older package may also be in this one, which now takes
        // precedence, so the remembered places no longer hold.
        m_fileAssetPaths.RemoveAll();  // it is the first to be asked from now on
        place = static_cast<int>(m_assetPaths.size());
    }
    if (cookie) {
        *cookie = place;
    }
    Debug::Trace(TraceLevel::Debug, "[FxResourceManager]: AddAssetPath, asset list size=%d\n", m_assetPaths.size());
    return true;
}

String FxResourceManager::RetrievePackageName(const String& assetPath) {
    AutoLock lock(m_mutex);
    if (!HasWorker_Locked(TraceLevel::Error, __func__)) {
        return {};
    }
    // Only names that were found are remembered. A path that failed is put to the worker again on
    // the next call.
    if (const String* known = m_packageNames.Find(assetPath)) {
        return *known;
    }
    const auto name = m_resourceWorker.Call<String>("validateAssetPath", assetPath);
    if (name.empty()) {
        Debug::Trace(TraceLevel::Error, "[FxResourceManager]: RetrievePackageName, invalidate apk path=%s\n",
                     assetPath);
    } else {
        m_packageNames.Add(assetPath, name);
    }
    return name;
}

AssetManagerObject FxResourceManager::GetDefaultAssetManager() const {
    AutoLock lock(m_mutex);
    if (!HasWorker_Locked(TraceLevel::Warning, __func__)) {
        return {};
    }
    return m_resourceWorker.Call<AssetManagerObject>("getDefaultAssetManager");
}

AssetManagerObject FxResourceManager::GetAssetManagerContainsFile(const String& filePath) {
    AutoLock lock(m_mutex);
    // A worker is made on demand once a package is registered, so files in packages can be found
    // before any context has arrived. This worker stays until the next reset.
    if (!m_resourceWorker.IsSet() && !m_assetPaths.empty()) {  // they need no context
        m_resourceWorker = tilano::ResourceAccessWrapper.NewInstance(tilano::ContextObject());
    }
    if (!HasWorker_Locked(TraceLevel::Warning, __func__)) {
        return {};
    }
    const String assetPath = FindAssetPath_Locked(filePath);
    const AssetManagerObject assets =
        assetPath.empty() ? AssetManagerObject() : OpenPackage_Locked(assetPath, filePath);
    // An unset result is an error only if the file is not on the disk either, as the caller can
    // then still open it directly.
    if (!assets.IsSet() && !FileExists(filePath)) {  // what lies on the disk need be in no package
        Debug::Trace(
            TraceLevel::Error,
            "[FxResourceManager]: GetAssetManagerContainsFile, failed to get java AssetManager of file path=%s\n",
            filePath);
    }
    return assets;
}

String FxResourceManager::FindAssetPath_Locked(const String& filePath) {
    if (const String* known = m_fileAssetPaths.Find(filePath)) {
        return *known;
    }
    // Runs backwards so that the package registered last wins. A file that is in none of them is
    // not remembered, and the next call searches again.
    for (auto assetPath = m_assetPaths.rbegin(); assetPath != m_assetPaths.rend(); ++assetPath) {
        if (m_resourceWorker.Call<bool>("assetPathContainsAssetFile", *assetPath, filePath)) {
            m_fileAssetPaths.Add(filePath, *assetPath);
            return *assetPath;
        }
    }
    return {};
}

AssetManagerObject FxResourceManager::OpenPackage_Locked(const String& assetPath, const String& filePath) {
    // The worker hands out asset managers by package name, not by path, hence the step in between.
    const String packageName = RetrievePackageName(assetPath);
    if (packageName.empty()) {
        Debug::Trace(TraceLevel::Error,
                     "[FxResourceManager]: GetAssetManagerContainsFile, failed to retrieve package name of package "
                     "path=%s\n",
                     assetPath);
        return {};
    }
    const auto assets = m_resourceWorker.Call<AssetManagerObject>("getAssetManagerFromProcessName", packageName);
    if (!assets.IsSet()) {
        Debug::Trace(TraceLevel::Error,
                     "[FxResourceManager]: GetAssetManagerContainsFile, failed to get java "
                     "AssetManager from java Context\n");
        // Forgets where the file was found, so the next request searches the packages anew instead
        // of repeating this answer.
        m_fileAssetPaths.Remove(filePath);
    }
    return assets;
}

Ref<Timeline> FxResourceManager::LoadTimeline(const String& path, const AssetManagerObject& assetManager, bool prepare,
                                              bool applyLayout) {
    if (path.empty()) {
        Debug::Trace(TraceLevel::Debug, "[FxResourceManager] LoadTimeline, filePath is NULL or empty()\n");
        return nullptr;
    }
    Debug::Trace(TraceLevel::Debug, "[FxResourceManager] LoadTimeline, filePath=%s\n", path);
    const String nativePath = ConvertNativeFilePath(path);
    Debug::Trace(TraceLevel::Debug, "[FxResourceManager] LoadTimeline, nativePath=%s, assetManager=%p\n", nativePath,
                 assetManager.Get());
    // A caller that brings its own asset manager gets the result of that one alone, with no retry
    // in lower case and no search of other packages.
    if (assetManager.IsSet()) {
        return tilano::LoadTimeline(nativePath, assetManager, prepare, applyLayout);
    }

    if (const AssetManagerObject own = GetDefaultAssetManager(); own.IsSet()) {
        if (Ref<Timeline> timeline = LoadFromOwnPackage(nativePath, own, prepare, applyLayout)) {
            return timeline;
        }
    }
    // Reached when there is no default asset manager or when the file would not load from it under
    // either name.
    const AssetManagerObject other = GetAssetManagerContainsFile(nativePath);
    Debug::Trace(TraceLevel::Debug,
                 "[FxResourceManager] LoadTimeline, GetAssetManagerContainsFile(%s) return assetManager=%p\n",
                 nativePath, other.Get());
    // The manager may be unset here; the load is still tried, which leaves files on the disk
    // within reach.
    return tilano::LoadTimeline(nativePath, other, prepare, applyLayout);
}

String FxResourceManager::WithLowerCaseName(const String& path) {
    return GetFilePath(path) + GetFileName(path).ToLower();
}

bool FxResourceManager::UpdateResourcesWithPackageName(const String& packageName) {
    if (packageName.empty()) {
        return false;
    }
    AutoLock lock(m_mutex);
    // The chosen package is remembered, so choosing it again costs no call into Java.
    if (packageName == m_packageName) {
        return true;
    }
    const bool chosen = HasWorker_Locked(TraceLevel::Error, __func__) &&
                        m_resourceWorker.Call<bool>("updateResourcesFromPackageName", packageName);
    // A refusal also clears the earlier choice, so string lookups then fail rather than answer
    // from a package that is no longer wanted.
    m_packageName = chosen ? packageName : String();
    return chosen;
}

int FxResourceManager::GetStringIdentifierByName(const String& name) const {
    AutoLock lock(m_mutex);
    // Without a chosen package there is nothing to look in, and the worker is not even asked. That
    // case is not traced, unlike a missing worker.
    if (m_packageName.empty() || name.empty() || !HasWorker_Locked(TraceLevel::Error, __func__)) {
        return 0;
    }
    return m_resourceWorker.Call<int>("getResourceIdentifier", name, u"string", m_packageName);
}

bool FxResourceManager::GetString(uint32_t id, String& text) const {
    AutoLock lock(m_mutex);
    if (m_packageName.empty() || !HasWorker_Locked(TraceLevel::Error, __func__)) {
        return false;
    }
    // The text is overwritten even when the answer is empty and the result is false. The early
    // return above leaves it as it was.
    text = m_resourceWorker.Call<String>("getResourceString", id);
    return !text.empty();
}

}
