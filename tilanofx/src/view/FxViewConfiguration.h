#pragma once

#include "content/AssetFile.h"
#include "core/memory/Ref.h"
#include "core/threads/Mutex.h"

namespace morvik::fx {

struct GestureThresholds;

// The platform's thresholds for gestures, as the context that was given last has them. Any thread.
class FxViewConfiguration : public Referenced {
public:
    // What holds without a platform to ask.
    static constexpr int TapTimeoutMs = 130;
    static constexpr int LongTapMinDurationMs = 500;
    static constexpr int TapMaxDistance = 12;
    static constexpr int DoubleTapTimeoutMs = 300;
    static constexpr int SwipeMinVelocity = 75;

    // The one of the process, which takes the context unless that is empty.
    static Ref<FxViewConfiguration> GetSystemConfiguration(const tilano::ContextObject& context);
    void SetJavaContext(const tilano::ContextObject& context);

    GestureThresholds GetThresholds() const;

    // These depend on the screen's density, and so need a context.
    int GetScaledTouchSlop() const;
    int GetSwipeMinVelocity() const;

    static int GetLongPressTimeoutMs();
    static int GetTapTimeoutMs();
    static int GetDoubleTapTimeoutMs();

private:
    mutable Mutex m_mutex;
    jni::Object<jni::android::view::ViewConfiguration> m_javaViewConfiguration;
};

// By these a control tells taps, long presses and swipes apart.
struct GestureThresholds {
    int longPressTimeoutMs = FxViewConfiguration::LongTapMinDurationMs;
    int scaledTouchSlop = FxViewConfiguration::TapMaxDistance;  // how many pixels a tap may wander
    int tapTimeoutMs = FxViewConfiguration::TapTimeoutMs;
    int doubleTapTimeoutMs = FxViewConfiguration::DoubleTapTimeoutMs;
    int swipeMinVelocity = FxViewConfiguration::SwipeMinVelocity;  // in pixels per second

    bool operator==(const GestureThresholds&) const = default;
};

}
