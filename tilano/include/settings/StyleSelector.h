#pragma once

#include "content/AssetFile.h"
#include "core/threads/Mutex.h"
#include "jni/WeakRef.h"
#include "settings/StyleSheet.h"

#include <atomic>

namespace morvik::tilano {

// The styles of all sheets, by the hash of their names. Any thread may use it.
class StyleSelector {
public:
    // The one that the engine asks; it outlives engine shutdown.
    static StyleSelector& Instance();

    // Set when a scene asks for styles. From then on nodes apply theirs, and the first question to a selector that
    // is still empty loads the sheet of the system package; a load that fails is tried again at the next.
    void SetLoadSystemStyleSheet(bool load) { m_loadSystemStyleSheet = load; }
    bool GetLoadSystemStyleSheet() const { return m_loadSystemStyleSheet; }

    // Gives access to the system package. The context is not kept alive.
    void SetJavaContext(const ContextObject& context);

    // A style replaces the one of the same name; that one's heirs keep their old parent.
    void InsertStyleSheet(const Ref<StyleSheet>& sheet);

    // The default style for an unknown id.
    Ref<Style> Select(uint32_t id);

    // False, with the list left alone, when there are no styles at all.
    bool GetStyles(List<Ref<Style>>& styles);
    bool GetStyles(List<Ref<Style>>& styles, Style::Type type);

    // Of the sheet inserted last.
    StyleSheet::Info GetInfo() const;

private:
    void Initialize_Locked();
    bool LoadSystemStyleSheet_Locked();

    mutable Mutex m_mutex;
    List<Ref<Style>> m_styles;
    StyleSheet::Info m_info;
    std::atomic<bool> m_loadSystemStyleSheet = false;
    bool m_initialized = false;  // the system sheet was loaded
    jni::WeakRef<ContextObject> m_context;
};

}
