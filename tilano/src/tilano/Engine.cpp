/*
 * Starts and stops the engine's process-wide services. Initialize sets the host, registers the
 * types and then starts the text layout worker, while Shutdown stops the worker before it releases
 * anything. The host may be null, which means tool mode.
 */
#include "tilano/Engine.h"

#include "content/IHostInterface.h"
#include "content/LibraryManager.h"
#include "core/diagnostics/TraceScope.h"
#include "core/registry/ClassFactory.h"
#include "graphics/ShaderPolicyManager.h"
#include "settings/PropertyManager.h"
#include "text/TextLayoutWorker.h"
#include "tilano/EngineTypes.h"

#include <unicode/uclean.h>

namespace morvik::tilano {

namespace {

// Turns true after the last step of starting and false after the last step of stopping.
bool s_initialized = false;

}

bool Initialize(IHostInterface* host) {
    SetHostInterface(host);
    if (!host) {
        Debug::Trace(TraceLevel::Info, "Tilano has been initialized in TOOL mode.\n");
    }
    RegisterEngineTypes(ClassFactory::Instance());
    PropertyManager::GetPropertyManager();
    // Started last, when the classes and properties are in place.
    TextLayoutWorker::Instance().Initialize();
    s_initialized = true;
    return true;
}

bool IsInitialized() {
    return s_initialized;
}

void ShutdownThreads() {
    TextLayoutWorker::Instance().Shutdown();
}

// Threads stop before the assets they use go, and assets go while their classes and the host are still there.
void Shutdown() {
    const TraceScope trace(TraceLevel::Debug, "Tilano::Shutdown()", __FILE__, __LINE__);
    ShutdownThreads();
    LibraryManager::Release();
    ShaderPolicyManager::ReleaseInstance();
    // ICU may be cleaned up only when no other thread uses it, so this has to follow
    // ShutdownThreads.
    u_cleanup();
    ClassFactory::Release();
    SetHostInterface(nullptr);
    PropertyManager::ShutdownPropertyManager();
    s_initialized = false;
}

}
