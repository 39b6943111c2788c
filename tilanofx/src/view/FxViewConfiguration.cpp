/*
 * Reads the gesture thresholds from Android's ViewConfiguration through one object that the whole
 * process shares. The touch slop and the fling velocity depend on the display, so they need an
 * instance made from a context and fall back to constants until there is one. The timeouts are
 * static in Android and work without it.
 */
#include "view/FxViewConfiguration.h"

#include "core/diagnostics/Trace.h"
#include "jni/JObject.h"

namespace morvik::fx {

using jni::android::view::ViewConfiguration;

// Created on first use and never destroyed. A context that is set replaces the Java configuration
// on every call; an empty one leaves the earlier configuration in force.
Ref<FxViewConfiguration> FxViewConfiguration::GetSystemConfiguration(const tilano::ContextObject& context) {
    static const auto& configuration = *new Ref(new FxViewConfiguration);
    if (context.IsSet()) {
        configuration->SetJavaContext(context);
    }
    return configuration;
}

void FxViewConfiguration::SetJavaContext(const tilano::ContextObject& context) {
    Debug::Trace(TraceLevel::Debug, "[FxViewConfiguration]: SetJavaContext, jcontext=%p\n", context.Get());
    // Held across the replacement, so that a getter on another thread uses either the old
    // configuration or the new one.
    AutoLock lock(m_mutex);
    if (m_javaViewConfiguration.IsSet()) {
        Debug::Trace(
            TraceLevel::Warning,
            "[FxViewConfiguration] SetJavaContext, previous m_javaViewConfiguration=%p, reset all configuration\n",
            m_javaViewConfiguration.Get());
    }
    m_javaViewConfiguration = ViewConfiguration.CallStatic<jni::Object<ViewConfiguration>>("get", context);
    Debug::Trace(TraceLevel::Debug, "[FxViewConfiguration] SetJavaContext, m_javaViewConfiguration=%p.\n",
                 m_javaViewConfiguration.Get());
}

// Takes no lock, since the two getters that read the instance lock the mutex themselves.
GestureThresholds FxViewConfiguration::GetThresholds() const {
    return {.longPressTimeoutMs = GetLongPressTimeoutMs(),
            .scaledTouchSlop = GetScaledTouchSlop(),
            .tapTimeoutMs = GetTapTimeoutMs(),
            .doubleTapTimeoutMs = GetDoubleTapTimeoutMs(),
            .swipeMinVelocity = GetSwipeMinVelocity()};
}

int FxViewConfiguration::GetScaledTouchSlop() const {
    AutoLock lock(m_mutex);
    if (!m_javaViewConfiguration.IsSet()) {
        Debug::Trace(TraceLevel::Warning,
                     "[FxViewConfiguration] GetScaledTouchSlop, android ViewConfiguration not "
                     "exist, fallback to use default value\n");
        return TapMaxDistance;
    }
    // In pixels, already scaled for the display of the context given last.
    return m_javaViewConfiguration.Call<int>("getScaledTouchSlop");
}

int FxViewConfiguration::GetSwipeMinVelocity() const {
    AutoLock lock(m_mutex);
    if (!m_javaViewConfiguration.IsSet()) {
        Debug::Trace(TraceLevel::Warning,
                     "[FxViewConfiguration] GetSwipeMinVelocity, android ViewConfiguration does "
                     "not exist, fallback to use default value\n");
        return SwipeMinVelocity;
    }
    // Android's minimum fling velocity, in pixels per second, serves as the limit for a swipe.
    return m_javaViewConfiguration.Call<int>("getScaledMinimumFlingVelocity");
}

// Like the other two timeouts, touches no member and so needs neither the mutex nor a context.
int FxViewConfiguration::GetLongPressTimeoutMs() {
    return ViewConfiguration.CallStatic<int>("getLongPressTimeout");
}

int FxViewConfiguration::GetTapTimeoutMs() {
    return ViewConfiguration.CallStatic<int>("getTapTimeout");
}

int FxViewConfiguration::GetDoubleTapTimeoutMs() {
    return ViewConfiguration.CallStatic<int>("getDoubleTapTimeout");
}

}
