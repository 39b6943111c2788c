/*
 * Opens a file packed in the APK by way of Java's AssetManager. Each failure gives null, and the
 * caller must close the asset it receives. The Java object has to stay referenced while the native
 * manager is in use.
 */
#include "content/AssetFile.h"

#include "core/diagnostics/Trace.h"
#include "jni/LocalReferenceScope.h"
#include "jni/VM.h"

namespace morvik::tilano {

AAsset* OpenAssetFile(const AssetManagerObject& assetManager, const String& path) {
    if (!assetManager) {
        Debug::Trace(TraceLevel::Debug, "OpenAssetFile(), java object AssetManager is NULL\n");
        return nullptr;
    }
    JNIEnv* env = jni::VM::GetEnv();
    const jni::LocalReferenceScope scope(env);
    AAssetManager* manager = env ? AAssetManager_fromJava(env, assetManager.Get()) : nullptr;
    if (!manager) {
        Debug::Trace(TraceLevel::Debug, "OpenAssetFile(), failed to get AAssetManager from java object=%p\n",
                     assetManager.Get());
        return nullptr;
    }
    StringJava name = path;
    // AAssetManager_open takes a C string, so the name must be terminated before its pointer is
    // used.
    return name.Terminate() ? AAssetManager_open(manager, name.Pointer(), AASSET_MODE_UNKNOWN) : nullptr;
}

}
