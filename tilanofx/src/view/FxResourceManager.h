#pragma once

#include "content/JavaPackages.h"
#include "core/containers/Map.h"
#include "core/diagnostics/TraceLevel.h"
#include "core/memory/Ref.h"
#include "core/threads/Mutex.h"

namespace morvik::tilano {
class Timeline;
}

namespace morvik::fx {

// The scene layer's way to the files and strings of the application's package, and of others that it has been told
// about. It asks a Java worker; without a context and without packages, only the file system is searched.
//
// Any thread may call it. It never takes the host lock.
class FxResourceManager : public Referenced {
public:
    // The one of the process.
    static FxResourceManager* GetResourceManager();

    // Resets the manager, makes a worker for the context, and chooses the strings of its package.
    void CreateResourceAccessWrapper(const tilano::ContextObject& context);
    // Forgets the worker and the packages.
    void Reset();

    // ---- Packages and their files. What is not found is empty.

    // Registers a package without looking at it. The cookie is its place among them, from 1. False for an empty path.
    bool AddAssetPath(const String& path, int* cookie = nullptr);
    String RetrievePackageName(const String& assetPath);
    // The application's own.
    tilano::AssetManagerObject GetDefaultAssetManager() const;
    // Of the registered packages that have the file, the last.
    tilano::AssetManagerObject GetAssetManagerContainsFile(const String& filePath);

    // As tilano::LoadTimeline. Without an asset manager it tries the application's package, there also with the file's
    // name in lower case, and then the registered ones.
    Ref<tilano::Timeline> LoadTimeline(const String& path, const tilano::AssetManagerObject& assetManager, bool prepare,
                                       bool applyLayout);
    // What packaging tools make of a path: they leave the folders' case alone.
    static String WithLowerCaseName(const String& path);

    // ---- Strings, from the package that was chosen last

    // After a failure none is chosen.
    bool UpdateResourcesWithPackageName(const String& packageName);
    // 0 when there is no such string.
    int GetStringIdentifierByName(const String& name) const;
    // False also for an empty string.
    bool GetString(uint32_t id, String& text) const;

private:
    // Traces when there is none.
    bool HasWorker_Locked(TraceLevel::Enum level, const char* operation) const;
    String FindAssetPath_Locked(const String& filePath);
    tilano::AssetManagerObject OpenPackage_Locked(const String& assetPath, const String& filePath);

    mutable Mutex m_mutex;
    jni::Object<tilano::ResourceAccessWrapper> m_resourceWorker;
    String m_packageName;
    List<String> m_assetPaths;
    Map<String, String> m_packageNames;    // by asset path
    Map<String, String> m_fileAssetPaths;  // by file: where it was found
};

}
