#include "content/PlatformContext.h"

#include "content/IHostInterface.h"
#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

PlatformContext::Payload DefaultPlatformContext::LoadSharedAsset(const String& name) {
    Debug::Trace(TraceLevel::Warning, "Shared asset file %s not loaded because no PlatformContext is registered.\n",
                 name);
    return GetHostInterface() ? 0 : 1;
}

}
