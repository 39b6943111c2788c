#include "content/JavaPackages.h"

#include "jni/JObject.h"

namespace morvik::tilano {

AssetManagerObject GetAssets(const ContextObject& context) {
    jni::FlagExceptionHandler failureGivesNull;
    return context.Call<AssetManagerObject>("getAssets");
}

AssetManagerObject GetAssetManagerFromApkPath(const ContextObject& context, const String& apkPath) {
    jni::FlagExceptionHandler failureGivesNull;
    return ResourceAccessWrapper.CallStatic<AssetManagerObject>("getAssetManagerFromApkPath", context, apkPath);
}

}
