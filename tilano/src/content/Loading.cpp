#include "content/Loading.h"

#include "content/AssetHold.h"
#include "content/DesignerFolder.h"
#include "content/LibraryManager.h"
#include "core/diagnostics/Trace.h"
#include "core/io/Path.h"
#include "scene/timeline/Timeline.h"
#include "settings/Layout.h"

#include <algorithm>

namespace morvik::tilano {

namespace {

// How one of the entry points tells that it turns to the package.
struct PackageTraces {
    const char* noAssetManager;
    const char* fallback;
    TraceLevel::Enum missingLevel;
    const char* missing;  // may print the path
};

constexpr PackageTraces kLibraryTraces{"tilano::LoadLibraries, assetManager is NULL\n",
                                       "Fallback to read libraries from asset.\n", TraceLevel::Error,
                                       "Fail to load libraries from asset.\n"};
constexpr PackageTraces kLoadTraces{"tilano::LoadTimeline, assetManager is NULL\n",
                                    "Fallback to read timeline from asset.\n", TraceLevel::Warning,
                                    "LoadTimeline: Fail to load timeline %s from asset.\n"};
constexpr PackageTraces kReloadTraces{"tilano::ReloadTimeline, assetManager is NULL\n",
                                      "Fallback to read timeline from asset.\n", TraceLevel::Error,
                                      "ReloadTimeline: Fail to load timeline %s from asset.\n"};

enum class Place { Nowhere, DesignerFolder, FileSystem, Package };

// A content file on its way from a path to a reader.
struct ContentFile {
    explicit ContentFile(const String& path)
        : nativePath(ConvertNativeFilePath(path)), absolutePath(RelativeToAbsolute(nativePath)) {}

    Place Open(const AssetManagerObject& assetManager, const PackageTraces& traces) const {
        if (!IsAbsolutePath(nativePath) && reader->Load(InDesignerFolder(nativePath))) {
            return Place::DesignerFolder;
        }
        if (reader->Load(absolutePath)) {
            return Place::FileSystem;
        }
        if (!assetManager) {
            Debug::Trace(TraceLevel::Debug, traces.noAssetManager);
            return Place::Nowhere;
        }
        Debug::Trace(TraceLevel::Debug, traces.fallback);
        AAsset* asset = OpenAssetFile(assetManager, nativePath);
        if (!asset) {
            Debug::Trace(traces.missingLevel, traces.missing, nativePath);
            return Place::Nowhere;
        }
        if (!reader->Load(asset)) {
            return Place::Nowhere;
        }
        reader->SetAssetInfo(assetManager, nativePath);  // embedded media is opened by it
        return Place::Package;
    }

    Place OpenScene(const AssetManagerObject& assetManager, const PackageTraces& traces) const {
        const Place place = Open(assetManager, traces);
        if (place == Place::DesignerFolder) {
            Debug::Trace(TraceLevel::Debug, "==========Designer Preview==========\n");
            Debug::Trace(TraceLevel::Debug, "Load tln from designer path: %s\n", InDesignerFolder(nativePath));
        }
        return place;
    }

    const String nativePath;
    const String absolutePath;
    const Ref<Deserializer> reader = MakeRef<Deserializer>();
};

// Marks a scene as being loaded by this thread. Link nodes load their files from within the load of their own.
class LoadInProgress {
public:
    explicit LoadInProgress(Deserializer& in) : m_in(in), m_outer(std::exchange(s_innermost, this)) {
        m_in.SetDepthAround(m_outer ? m_outer->m_in.GetDepth() : 0);
    }
    ~LoadInProgress() {
        m_in.SetDepthAround(0);  // for the controllers that read on while the scene plays
        s_innermost = m_outer;
    }
    LoadInProgress(const LoadInProgress&) = delete;
    LoadInProgress& operator=(const LoadInProgress&) = delete;

    // A file has many names, but equal bytes have equal links.
    bool IsCircular() const {
        const LoadInProgress* load = m_outer;
        while (load && !std::ranges::equal(load->m_in.GetFileBytes(), m_in.GetFileBytes())) {
            load = load->m_outer;
        }
        return load != nullptr;
    }

private:
    static inline thread_local const LoadInProgress* s_innermost = nullptr;

    Deserializer& m_in;
    const LoadInProgress* const m_outer;
};

// Null when the file holds no scene. Keeps its meaning wherever the reader goes afterwards.
Deserializer::Position FindRootNode(Deserializer& in) {
    const auto nodes = in.Enter("Nodes");
    return nodes && in.PushNode("Node") ? in.GetPosition() : nullptr;
}

// Returns the children that a rebuild may reuse.
List<Ref<Timeline>> Empty(Timeline& timeline) {
    List<Ref<Timeline>> reusable;
    for (const Ref<Node>& child : timeline.GetChildren()) {
        if (Ref<Timeline> childTimeline = tilano_cast<Timeline>(child)) {
            reusable.push_back(std::move(childTimeline));
        }
    }
    timeline.DetachAll();
    timeline.Markers.Reference().clear();
    return reusable;
}

// A shared file is read from within the load that names it, which also sees to those that this one names.
bool LoadLibraries(Deserializer& in, bool prepare) {
    const AssetHold hold;
    LibraryManager& libraries = LibraryManager::Instance();
    if (libraries.LoadLibraries(in, prepare, /*reload=*/false) &&
        (hold.IsNested() || libraries.EnsureSharedAssetsLoaded(hold))) {
        return true;
    }
    hold.TakeOutNewAssets();
    return false;
}

bool SaveAndClearLibraries(const Serializer& out) {
    if (!out.Save(out.GetPath())) {
        return false;
    }
    LibraryManager::Instance().ClearCurrentLibraries();
    return true;
}

}

bool LoadLibraries(const String& path, const AssetManagerObject& assetManager, bool prepare) {
    if (path.empty()) {
        return false;
    }
    const ContentFile file(path);
    const Place place = file.Open(assetManager, kLibraryTraces);
    if (place == Place::DesignerFolder) {
        Debug::Trace(TraceLevel::Debug,
                     "[K31][tilano] LoadLibraries, pDeserializer->GetVersionStamp()=%d, nativePath=%s\n",
                     file.reader->GetVersionStamp(), file.nativePath);
    }
    return place != Place::Nowhere && LoadLibraries(*file.reader, prepare);
}

bool LoadLibraries(const void* data, size_t size, bool prepare) {
    const auto reader = MakeRef<Deserializer>();
    return reader->LoadCopy(data, size) && LoadLibraries(*reader, prepare);
}

Ref<Timeline> LoadTimeline(Deserializer& in, bool prepare) {
    const LoadInProgress load(in);
    if (load.IsCircular()) {
        Debug::Trace(TraceLevel::Error, "LoadTimeline: %s links to itself.\n", in.GetAssetPath());
        return nullptr;
    }
    const AssetHold hold;
    LibraryManager& libraries = LibraryManager::Instance();
    libraries.LoadLibraries(in, prepare, /*reload=*/false);  // a scene with missing assets still plays
    if (libraries.EnsureSharedAssetsLoaded(hold)) {
        const auto root = in.EnterAt(FindRootNode(in));
        const Ref<Timeline> timeline = root ? ClassFactory::Instance().Create<Timeline>(NameHash("Timeline")) : nullptr;
        if (timeline && timeline->Load(in)) {
            return timeline;
        }
    }
    hold.TakeOutNewAssets();
    return nullptr;
}

Ref<Timeline> LoadTimeline(const String& path, const AssetManagerObject& assetManager, bool prepare, bool applyLayout) {
    if (path.empty()) {
        return nullptr;
    }
    const ContentFile file(path);
    if (file.OpenScene(assetManager, kLoadTraces) == Place::Nowhere) {
        return nullptr;
    }
    Ref<Timeline> timeline = LoadTimeline(*file.reader, prepare);
    if (timeline && applyLayout) {
        LoadLayout(assetManager, file.absolutePath, timeline);
    }
    return timeline;
}

bool ReloadTimeline(const Ref<Timeline>& timeline, Deserializer& in, bool prepare, Node* parent,
                    const List<Ref<Timeline>>& reusable) {
    if (!timeline) {
        return false;
    }
    const LoadInProgress load(in);
    const AssetHold hold;
    LibraryManager::Instance().LoadLibraries(in, prepare, /*reload=*/true);
    const auto root = in.EnterAt(FindRootNode(in));
    return root && timeline->Reload(in, parent, reusable);
}

bool ReloadTimeline(const Ref<Timeline>& timeline, const String& path, const AssetManagerObject& assetManager,
                    bool prepare, bool applyLayout) {
    if (!timeline || path.empty()) {
        return false;
    }
    Node* parent = timeline->GetParent();
    const List<Ref<Timeline>> reusable = Empty(*timeline);
    LibraryManager::Instance().GarbageCollection(/*collectSources=*/true);

    const ContentFile file(path);
    if (file.OpenScene(assetManager, kReloadTraces) == Place::Nowhere ||
        !ReloadTimeline(timeline, *file.reader, prepare, parent, reusable)) {
        return false;
    }
    if (applyLayout) {
        LoadLayout(assetManager, file.absolutePath, timeline);
    }
    return true;
}

bool SaveTimeline(Serializer& out, Timeline* timeline) {
    return timeline && out.WriteElement("Root", [&] {
        return LibraryManager::Instance().SaveLibraries(out) &&
               out.WriteElement("Nodes", [&] { return timeline->Save(out); });
    });
}

bool SaveTimeline(const String& path, Timeline* timeline) {
    Serializer out;
    return out.Initialize(path) && SaveTimeline(out, timeline) && SaveAndClearLibraries(out);
}

bool SaveLibraries(const String& path) {
    Serializer out;
    return out.Initialize(path) &&
           out.WriteElement("Root", [&] { return LibraryManager::Instance().SaveLibraries(out); }) &&
           SaveAndClearLibraries(out);
}

void ClearLibraries() {
    LibraryManager::Release();
}

}
