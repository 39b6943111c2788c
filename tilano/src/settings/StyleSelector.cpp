/*
 * Merges style sheets into one list and hands out styles by id or type. The first query loads the
 * system sheet if that is enabled and the list is still empty, so a sheet inserted earlier takes
 * its place. A failed load is tried again on the next query, which lets it succeed once
 * SetJavaContext has supplied a context.
 */
#include "settings/StyleSelector.h"

#include "content/JavaPackages.h"
#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {

StyleSelector& StyleSelector::Instance() {
    static auto& selector = *new StyleSelector;
    return selector;
}

void StyleSelector::SetJavaContext(const ContextObject& context) {
    const AutoMutex lock(m_mutex);
    m_context.Set(context.Get());
    Debug::Trace(TraceLevel::Debug, "[StyleSelector] SetJavaContext(%p)->%p\n", context.Get(), &m_context);
}

void StyleSelector::InsertStyleSheet(const Ref<StyleSheet>& sheet) {
    const AutoMutex lock(m_mutex);
    m_info = sheet->GetInfo();
    for (const Ref<Style>& style : sheet->GetStyles()) {
        // A later sheet replaces a style of the same id in place. Styles that already have the
        // earlier one as parent keep inheriting from that old object.
        if (const auto earlier = std::ranges::find(m_styles, style->GetId(), &Style::GetId);
            earlier != m_styles.end()) {
            *earlier = style;
        } else {
            m_styles.push_back(style);
        }
    }
}

Ref<Style> StyleSelector::Select(uint32_t id) {
    const AutoMutex lock(m_mutex);
    Initialize_Locked();
    const auto style = std::ranges::find(m_styles, id, &Style::GetId);
    if (style == m_styles.end()) {
        Debug::Trace(TraceLevel::Warning, "[Style Sheet] Specific style id %d not found\n", id);
        // An unknown id yields the default style, so callers need no null check.
        return DefaultStyle::Instance();
    }
    return *style;
}

bool StyleSelector::GetStyles(List<Ref<Style>>& styles) {
    const AutoMutex lock(m_mutex);
    Initialize_Locked();
    if (m_styles.empty()) {
        return false;
    }
    styles = m_styles;
    return true;
}

bool StyleSelector::GetStyles(List<Ref<Style>>& styles, Style::Type type) {
    if (!GetStyles(styles)) {
        return false;
    }
    // Filters the caller's list, so no lock is needed here. The result is true even if no style of
    // this type remains.
    styles.RemoveIf([type](const Ref<Style>& style) { return style->GetType() != type; });
    return true;
}

StyleSheet::Info StyleSelector::GetInfo() const {
    const AutoMutex lock(m_mutex);
    return m_info;
}

void StyleSelector::Initialize_Locked() {
    if (m_initialized || !m_styles.empty() || !m_loadSystemStyleSheet) {
        return;
    }
    m_initialized = LoadSystemStyleSheet_Locked();
    if (!m_initialized) {
        Debug::Trace(TraceLevel::Debug, "[StyleSelector] Initialize fail.\n");
    }
}

bool StyleSelector::LoadSystemStyleSheet_Locked() {
    const ContextObject context = m_context.Get();
    if (!context) {
        Debug::Trace(TraceLevel::Debug, "[StyleSelector] Initialize fail, m_javacontext not exist\n");
        return false;
    }
    const auto sheet = MakeRef<StyleSheet>();
    if (!sheet->ParseDocument(GetAssetManagerFromApkPath(context, kSystemPackage), u"stylesheet/style.xml")) {
        Debug::Trace(TraceLevel::Debug, "[StyleSelector] Initialize(%s) fail, parse document return false\n",
                     kSystemPackage);
        return false;
    }
    // Locks m_mutex a second time on this thread, which relies on the mutex being recursive.
    InsertStyleSheet(sheet);
    return true;
}

}
