#pragma once

#include "content/AssetFile.h"
#include "core/callables/MulticastEvent.h"
#include "core/containers/List.h"
#include "core/memory/Ref.h"
#include "core/threads/Mutex.h"
#include "jni/WeakRef.h"
#include "settings/IPropertySource.h"
#include "settings/PropertyKeys.h"

#include <concepts>

namespace morvik::tilano {

// The settings of the process. A value comes from the first source that has one: the application's own file, its
// package, the system package. Any thread may use it.
//
//     PropertyManager::GetPropertyManager()->GetProperty(PropertyManager::MAX_FPS, 60)
class PropertyManager final : public Referenced, public PropertyKeys {
public:
    // Made on first use. If "EnableFileMonitor" is set then, the application's file is watched from then on.
    static Ref<PropertyManager> GetPropertyManager();
    static void ShutdownPropertyManager();
    static void ShutdownFilesMonitor();

    ~PropertyManager() override;

    // "true" and "false" in any case, or else whether it is a number other than 0; a number cut to an integer.
    template <typename T>
        requires std::same_as<T, bool> || std::same_as<T, int> || std::same_as<T, String>
    T GetProperty(const String& key, T fallback) const {
        const String text = GetPropertyInternal(key, String());
        if (!text.empty()) {
            Convert(text, fallback);
        }
        return fallback;
    }
    String GetProperty(const String& key, const String& fallback) const { return GetPropertyInternal(key, fallback); }
    String GetPropertyInternal(const String& key, const String& fallback) const;

    // The first source that takes the value stores it at once. False when none takes it, or when it cannot be stored:
    // then it holds in memory, and the next flush tries again.
    bool SetProperty(const String& key, const String& value);
    bool SetProperty(const String& key, std::same_as<bool> auto value) {
        return SetProperty(key, value ? String(u"true") : String(u"false"));
    }

    // Gives access to the packages, and reads all sources again. The context is not kept alive.
    void SetJavaContext(const ContextObject& context);

    // Raised on a thread of the monitor's, with no lock of ours, after a change of the watched file was taken in.
    event<void()>& GetOnChange() { return m_onChange; }

    // Appends the sources that the device has.
    void Build();
    void AddPropertySource(const Ref<IPropertySource>& source);
    void RemovePropertySource(const Ref<IPropertySource>& source);  // flushes it
    void RemoveAllPropertySources();
    void Flush();

private:
    PropertyManager() = default;

    static void Convert(const String& text, bool& value);
    static void Convert(const String& text, int& value);
    static void Convert(const String& text, String& value) { value = text; }

    bool IsMonitoringWanted() const { return GetProperty(ENABLE_FILE_MONITOR, DefaultEnableFileMonitor); }
    void AddDocuments(const std::vector<std::string>& documents);
    void Rebuild();
    void StartFilesMonitor();
    void OnFileChange(const String& fileName);

    mutable Mutex m_mutex;
    event<void()> m_onChange;
    List<Ref<IPropertySource>> m_sources;
    jni::WeakRef<ContextObject> m_context;
};

}
