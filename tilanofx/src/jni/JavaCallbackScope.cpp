/*
 * Decides at construction whether to time the call: on the render thread only.
 */
#include "jni/JavaCallbackScope.h"

#include "host/FxHost.h"
#include "host/HostStatistics.h"

namespace morvik::fx {

JavaCallbackScope::JavaCallbackScope()
    : m_timing(FxHost::Instance().IsRunningOnRenderThread(), stats::FxHost_ExternalAppCallbacks) {}

}
