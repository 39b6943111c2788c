#pragma once

// Asking Java for the assets of a package. What Java throws counts as "no such package". Any thread may ask.

#include "content/AssetFile.h"

namespace morvik::tilano {

// Holds the settings and the style sheet for all applications of a device. Most devices have none.
inline constexpr char16_t kSystemPackage[] = u"/system/app/morvik.apk";

inline constexpr jni::StaticClass<"com/korvi/morvik/fx/ResourceAccessWrapper"> ResourceAccessWrapper;

// The application's own package.
AssetManagerObject GetAssets(const ContextObject& context);

// Another package.
AssetManagerObject GetAssetManagerFromApkPath(const ContextObject& context, const String& apkPath);

}
