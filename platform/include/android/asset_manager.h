#pragma once

#include <jni.h>
#include <sys/types.h>

#include "platform/Export.h"

// The assets of one package, which is a folder here. There is one manager for each folder and it lives as long as
// the process, so nobody releases it. Any thread may use it.
struct AAssetManager;

// One open asset with a read position of its own. It needs no Java object to stay alive. One thread at a time.
struct AAsset;

inline constexpr int AASSET_MODE_UNKNOWN = 0;

extern "C" {

// The manager behind an android.content.res.AssetManager; null for null.
MORVIK_PLATFORM_API AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject assetManager);

// `name` is relative and in modified UTF-8. Null for a missing asset, a folder, an absolute name, and a name that
// leaves the package through "..".
MORVIK_PLATFORM_API AAsset* AAssetManager_open(AAssetManager* manager, const char* name, int mode);

// The whole content, read-only, at an address that is a multiple of 4 and stays until the asset is closed.
MORVIK_PLATFORM_API const void* AAsset_getBuffer(AAsset* asset);

MORVIK_PLATFORM_API off_t AAsset_getLength(AAsset* asset);

// Reads `count` bytes, or all that are left, and returns their number: 0 at the end.
MORVIK_PLATFORM_API int AAsset_read(AAsset* asset, void* destination, size_t count);

MORVIK_PLATFORM_API void AAsset_close(AAsset* asset);
}
