// What the application adds for all scenes to use: images, texture libraries and style sheets.

#include "content/DesignerFolder.h"
#include "content/JavaPackages.h"
#include "content/LibraryManager.h"
#include "core/diagnostics/Trace.h"
#include "drawables/ninepatch/NinePatchInfo.h"
#include "graphics/TextureLibrary.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "image/FxImageManager.h"
#include "settings/StyleSelector.h"

namespace morvik::fx {

using namespace tilano;

namespace {

// What is traced when a library does not take a file: two formats for the arguments of the request.
struct Failures {
    // Each format has to match the request in number, order and type: "%s, %d" for path and index,
    // "%s, %s, %d" for package, asset and index.
    const char* ofTextures;
    const char* ofNinePatchInfos;
};

// `load` puts the file among the sources that it is given.
template <class Load, class... Args>
void AddToLibraries(Load load, const Failures& failures, const Args&... request) {
    // Both libraries are offered the file, one after the other, and a failure in the first does
    // not keep it from the second. Each lock is held only for its own load, so the two are not
    // held together here.
    const auto addTo = [&](auto& library, const char* failure) {
        AutoLock lock(library.GetLock());
        if (!load(*library.GetStreamSourceCollection())) {
            Debug::Trace(TraceLevel::Debug, failure, request...);
        }
    };
    addTo(LibraryManager::Instance().GetCurrentTextureLibrary(), failures.ofTextures);
    addTo(LibraryManager::Instance().GetCurrentNinePatchInfoLibrary(), failures.ofNinePatchInfos);
}

enum class DesignerFolder { Ignored, Preferred };

void AddAssetToLibraries(const AssetManagerObject& assetManager, const String& apkName, const String& assetName,
                         int index, DesignerFolder designerFolder, const Failures& failures) {
    const auto load = [&](auto& sources) {
        // With Preferred the file in the designer folder is tried first, and the package is read
        // only if that fails. With Ignored the first half is false at once and LoadAPK() alone
        // decides. Both use the same index.
        return (designerFolder == DesignerFolder::Preferred && sources.Load(InDesignerFolder(assetName), index)) ||
               sources.LoadAPK(assetManager, apkName, assetName, index);
    };
    AddToLibraries(load, failures, apkName, assetName, index);
}

// False when the sheet does not parse.
template <class... Source>
bool InsertStyleSheet(const Source&... source) {
    // The sheet reaches the StyleSelector only after it has parsed, so a broken document leaves
    // the selector as it was. The arguments go straight to ParseDocument(): either a path, or an
    // asset manager with a path inside it.
    const auto sheet = MakeRef<StyleSheet>();
    if (!sheet->ParseDocument(source...)) {
        return false;
    }
    StyleSelector::Instance().InsertStyleSheet(sheet);
    return true;
}

}

Ref<FxImageManager> FxHost::GetFxImageManager() {
    AutoLock lock(m_servicesMutex);
    // Made on first use and under the mutex, so that threads asking at the same time get the same
    // manager. After ReleaseFxImageManager() the next call makes a new one.
    if (!m_imageManager) {
        m_imageManager = MakeRef<FxImageManager>();
    }
    return m_imageManager;
}

void FxHost::ReleaseFxImageManager() {
    AutoLock lock(m_servicesMutex);
    // The reference moves to a local that outlives the explicit Unlock(). If this is the last one,
    // the manager is destroyed without the mutex held; without the Unlock() the local would go
    // first, as locals are destroyed in reverse order.
    const Ref<FxImageManager> manager = std::move(m_imageManager);
    lock.Unlock();
}

// Opening files takes a while, so this is left to the render thread. But a scene that is read ahead on another thread
// needs them too, and its reader must not wait for the render thread. So whoever comes first adds them.
void FxHost::AddResources(function<void()> add) {
    // Queued before the task is posted, so that the task finds it. If another thread has emptied
    // the queue by then, the task has nothing left to add and goes on to the relinking.
    m_additions.Enqueue(std::move(add));
    Post(Rule::RenderThread, [this] {
        FinishAddingResources();
        RelinkTexture(/*onlyMissing=*/true);  // a scene without its textures may be on show by now
    });
}

void FxHost::FinishAddingResources() {
    // Held until the queue has been worked off, not just while an entry is taken out. A second
    // caller thus waits for additions that the first is still running; otherwise it could see an
    // empty queue and go on without resources that are not there yet.
    const AutoLock oneAfterAnother(m_addingMutex);
    m_additions.ExecuteEnqueuedOperations();
}

AssetManagerObject FxHost::OpenPackage(const String& apkPath) const {
    return GetAssetManagerFromApkPath(GetJavaContext(), apkPath);
}

void FxHost::AddLibraryFromFile(const String& path, int addToIndex) {
    // The outer lambda copies its arguments, because it may run long after this call has returned.
    // The inner one may refer to them, as AddToLibraries() uses it before it returns.
    AddResources([path, addToIndex] {
        AddToLibraries([&](auto& sources) { return sources.Load(path, addToIndex); },
                       {"AddLibraryFromFile(%s, %d) failed to add texture library\n",
                        "AddLibraryFromFile(%s, %d) failed to add ninepatch info library\n"},
                       path, addToIndex);
    });
}

void FxHost::AddLibraryFromAPK(const String& apkName, const String& assetName, int addToIndex) {
    // The package is opened inside the addition, so that cost falls on the thread that works off
    // the queue and not on the caller.
    AddResources([=, this] {
        AddAssetToLibraries(OpenPackage(apkName), apkName, assetName, addToIndex, DesignerFolder::Ignored,
                            {"[FxHost] AddLibraryFromAPK(%s, %s, %d) failed to add texture library \n",
                             "[FxHost] AddLibraryFromAPK(%s, %s, %d) failed to add ninepatch info library\n"});
    });
}

void FxHost::AddLibraryFromAssetManager(const AssetManagerObject& assetManager, const String& apkName,
                                        const String& assetName, int addToIndex) {
    AddResources([=] {
        Debug::Trace(TraceLevel::Debug,
                     "[FxHost] AddLibraryFromAssetManager, assetManager=%p, assetName=%s, addToIndex=%d.\n",
                     assetManager.Get(), assetName, addToIndex);
        AddAssetToLibraries(assetManager, apkName, assetName, addToIndex, DesignerFolder::Ignored,
                            {"AddLibraryFromAssetManager(%s, %s, %d) failed to add texture library\n",
                             "AddLibraryFromAssetManager(%s, %s, %d) failed to add ninepatch info library\n"});
    });
}

void FxHost::AddLibrariesFromAPK(const List<String>& apkNames, const List<String>& assetNames,
                                 const List<int>& addToIndex) {
    // The lists run in parallel: entry i of each describes one library. If the lengths differ, say
    // three packages and two indices, nothing at all is added.
    if (assetNames.size() != apkNames.size() || addToIndex.size() != apkNames.size()) {
        return;
    }
    // The whole batch is one addition, so its libraries are loaded in list order with none from
    // another call in between.
    AddResources([=, this] {
        for (size_t i = 0; i < apkNames.size(); ++i) {
            Debug::Trace(TraceLevel::Debug,
                         "[FxHost] AddLibrariesFromAPK, apkNames[%d]=%s, assetName[%d]=%s, addToIndex[%d]=%d.\n", i,
                         apkNames[i], i, assetNames[i], i, addToIndex[i]);
            AddAssetToLibraries(OpenPackage(apkNames[i]), apkNames[i], assetNames[i], addToIndex[i],
                                DesignerFolder::Preferred,
                                {"[FxHost] AddLibrariesFromAPK(%s, %s, %d) failed to add texture library\n",
                                 "AddLibrariesFromAPK(%s, %s, %d) failed to add ninepatch info library\n"});
        }
    });
    // Comes on top of the relinking that AddResources() posts, and is asked for without limiting
    // it to missing textures. The methods that add a single library do without it.
    Post(Rule::RenderThread, [this] { RelinkTexture(); });
}

void FxHost::AddLibrariesFromAssetManager(const List<AssetManagerObject>& assetManagers, const List<String>& apkNames,
                                          const List<String>& assetNames, const List<int>& addToIndex) {
    // All four lists must have this length, because the loop below indexes each of them up to it.
    // On a mismatch the call returns without adding anything.
    const size_t count = assetManagers.size();
    if (apkNames.size() != count || assetNames.size() != count || addToIndex.size() != count) {
        return;
    }
    // The lists are copied into the addition, asset managers included, so the caller may change or
    // drop its own afterwards.
    AddResources([=] {
        for (size_t i = 0; i < count; ++i) {
            Debug::Trace(TraceLevel::Debug,
                         "[FxHost] AddLibrariesFromAssetManager, assetManager[%d]=%p, apkNames[%d]=%s, "
                         "assetName[%d]=%s, addToIndex[%d]=%d.\n",
                         i, assetManagers[i].Get(), i, apkNames[i], i, assetNames[i], i, addToIndex[i]);
            AddAssetToLibraries(assetManagers[i], apkNames[i], assetNames[i], addToIndex[i], DesignerFolder::Preferred,
                                {"AddLibrariesFromAssetManager(%s, %s, %d) failed to add texture library\n",
                                 "AddLibrariesFromAssetManager(%s, %s, %d) failed to add ninepatch info library\n"});
        }
    });
    Post(Rule::RenderThread, [this] { RelinkTexture(); });
}

void FxHost::PushStyleSheetFromFile(const String& path) {
    // Style sheets share the queue with the libraries, so FinishAddingResources() covers both.
    // Parsing happens when the addition runs; a failure is only traced, as the caller has long
    // since returned.
    AddResources([path] {
        if (!InsertStyleSheet(path)) {
            Debug::Trace(TraceLevel::Debug, "PushStyleSheetFromFile %s fail\n", path);
        }
    });
}

void FxHost::PushStyleSheetFromApk(const String& apkPath, const String& assetPath) {
    AddResources([this, apkPath, assetPath] {
        if (!InsertStyleSheet(OpenPackage(apkPath), assetPath)) {
            Debug::Trace(TraceLevel::Debug, "PushStyleSheetFromApk(%s %s) fail\n", apkPath, assetPath);
        }
    });
}

void FxHost::PushStyleSheetFromAssetManager(const AssetManagerObject& assetManager, const String& assetPath) {
    AddResources([assetManager, assetPath] {
        if (!InsertStyleSheet(assetManager, assetPath)) {
            Debug::Trace(TraceLevel::Debug, "PushStyleSheetFromAssetManager %p %s fail\n", assetManager.Get(),
                         assetPath);
        }
    });
}

}
