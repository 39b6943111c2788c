/*
 * Answers property lookups from an ordered list of sources and keeps the shared manager and its
 * file monitor. Build fills the list in order of priority: the flush file, then, given a Java
 * context, the application's assets and those of the system package, and last the built-in
 * defaults if monitoring is wanted. Reads take the first non-empty value, and writes go to the
 * first source that accepts them. A change to the monitored file rebuilds the whole list before
 * listeners are told.
 */
#include "settings/PropertyManager.h"

#include "content/JavaPackages.h"
#include "core/diagnostics/Trace.h"
#include "core/io/FileUtilities.h"
#include "core/io/Path.h"
#include "core/math/SaturatingCast.h"
#include "settings/FileMonitorItem.h"
#include "settings/PropertySourceBuilder.h"
#include "settings/PropertySourceSelector.h"

namespace morvik::tilano {

namespace {

struct Singletons {
    // Returns the old one, so that it ends outside the lock.
    template <typename T>
    Ref<T> Replace(Ref<T>& singleton, const Ref<T>& replacement) {
        const AutoMutex lock(mutex);
        return std::exchange(singleton, replacement);
    }

    // Guards both references and is held while the manager is first built, so that concurrent
    // first callers share one object.
    Mutex mutex;
    Ref<PropertyManager> manager;
    Ref<FileMonitorItem> monitor;
};

Singletons& TheSingletons() {
    static auto& singletons = *new Singletons;
    return singletons;
}

}

Ref<PropertyManager> PropertyManager::GetPropertyManager() {
    Singletons& the = TheSingletons();
    AutoMutex lock(the.mutex);
    if (the.manager) {
        return the.manager;
    }
    Debug::Trace(TraceLevel::Debug, "PropertyManager::GetPropertyManager() >>> Create PropertyManager\n");
    // This local reference keeps the manager alive if a shutdown clears the singleton after the
    // unlock below.
    Ref<PropertyManager> manager = new PropertyManager;
    manager->Build();
    the.manager = manager;
    lock.Unlock();  // the monitor calls the host, and its notices come back here
    if (manager->IsMonitoringWanted()) {
        manager->StartFilesMonitor();
    }
    Debug::Trace(TraceLevel::Debug, "PropertyManager::GetPropertyManager() <<< Finish\n");
    return manager;
}

void PropertyManager::ShutdownPropertyManager() {
    ShutdownFilesMonitor();
    Singletons& the = TheSingletons();
    the.Replace(the.manager, {});
}

void PropertyManager::ShutdownFilesMonitor() {
    Singletons& the = TheSingletons();
    if (const Ref<FileMonitorItem> monitor = the.Replace(the.monitor, {})) {
        monitor->Stop();
    }
}

PropertyManager::~PropertyManager() {
    Flush();
}

String PropertyManager::GetPropertyInternal(const String& key, const String& fallback) const {
    const AutoMutex lock(m_mutex);
    for (const auto& source : m_sources) {
        // An empty value counts as missing, so an empty element in the flush file does not hide a
        // value of 30 in a later source.
        if (String value = source->GetProperty(key); !value.empty()) {
            return value;
        }
    }
    return fallback;
}

bool PropertyManager::SetProperty(const String& key, const String& value) {
    const AutoMutex lock(m_mutex);
    for (const auto& source : m_sources) {
        if (source->SetProperty(key, value)) {
            return source->Flush();
        }
    }
    return false;
}

void PropertyManager::SetJavaContext(const ContextObject& context) {
    const AutoMutex lock(m_mutex);
    m_context.Set(context.Get());
    Debug::Trace(TraceLevel::Debug, "[PropertyManager] SetJavaContext(%p)->%p\n", context.Get(), &m_context);
    // A null context is stored, but the sources already built stay in use.
    if (context) {
        Rebuild();
    }
}

void PropertyManager::Build() {
    const AutoMutex lock(m_mutex);
    const PropertySourceBuilder& builder = GetPropertySourceBuilder();
    AddDocuments(builder.GetPropertySources(builder.GetFlushDataPath()));
    if (const ContextObject context = m_context.Get()) {
        AddDocuments(builder.GetPropertySources(GetAssets(context), builder.GetPropertyAssetPath()));
        AddDocuments(builder.GetPropertySources(context, kSystemPackage, builder.GetPropertyAssetPath()));
    } else {
        Debug::Trace(TraceLevel::Debug,
                     "[PropertyManager] Build, java context not exist, build property sources from temp file\n");
    }
    if (IsMonitoringWanted()) {
        Debug::Trace(TraceLevel::Debug, "[BuildPropertySources::Build] build default source\n");
        AddDocuments({GetDefaultXml()});
    }
}

void PropertyManager::AddPropertySource(const Ref<IPropertySource>& source) {
    const AutoMutex lock(m_mutex);
    if (source) {
        m_sources.push_back(source);
    }
}

void PropertyManager::RemovePropertySource(const Ref<IPropertySource>& source) {
    const AutoMutex lock(m_mutex);
    if (m_sources.Remove(source)) {
        source->Flush();
    }
}

void PropertyManager::RemoveAllPropertySources() {
    const AutoMutex lock(m_mutex);
    // Nothing is flushed here, so a Rebuild after a file change cannot write old values over the
    // new file.
    m_sources.clear();
}

void PropertyManager::Flush() {
    const AutoMutex lock(m_mutex);
    for (const auto& source : m_sources) {
        if (source->Flush()) {
            return;
        }
    }
}

void PropertyManager::Convert(const String& text, bool& value) {
    value = text.EqualsCaseless(u"true") || text.ToReal() != 0;
}

void PropertyManager::Convert(const String& text, int& value) {
    // Goes through a real number and is clamped, so 3000000000 becomes 2147483647.
    value = SaturatingCast<int>(text.ToReal());
}

void PropertyManager::AddDocuments(const std::vector<std::string>& documents) {
    for (const std::string& document : documents) {
        // Select gives null for a document that no factory accepts, and AddPropertySource ignores
        // null.
        AddPropertySource(PropertySourceSelector::Instance().Select(document));
    }
}

void PropertyManager::Rebuild() {
    // The calls below lock m_mutex again, so it has to be recursive. Holding it across both keeps
    // readers from seeing an empty or half-filled list.
    const AutoMutex lock(m_mutex);
    RemoveAllPropertySources();
    Build();
}

void PropertyManager::StartFilesMonitor() {
    const String path = GetPropertySourceBuilder().GetFlushDataPath();
    if (path.empty()) {
        return;
    }
    CreateDirectoryRecursive(GetFilePath(path));
    const auto monitor = MakeRef<FileMonitorItem>();
    monitor->SetTarget(GetFilePath(path), GetFileName(path));
    monitor->GetOnChange().connect(Ref(this), &PropertyManager::OnFileChange);
    Singletons& the = TheSingletons();
    // Registered before Start, because a first notice may already lead OnFileChange to
    // ShutdownFilesMonitor, which must find this monitor to stop it.
    the.Replace(the.monitor, monitor);
    monitor->Start();
}

void PropertyManager::OnFileChange(const String&) {
    Rebuild();
    if (!IsMonitoringWanted()) {
        ShutdownFilesMonitor();
    }
    // Rebuild has let go of its lock by now, and listeners that read properties get the new
    // values.
    m_onChange();
}

}
