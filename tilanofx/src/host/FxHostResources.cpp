// What the application adds for all scenes to use: images, texture libraries and style sheets.

#include "content/DesignerFolder.h"
#include "content/JavaPackages.h"
#include "content/LibraryManager.h"
#include "core/diagnostics/Trace.h"
#include "host/FxHost.h"
#include "host/HostCalls.h"
#include "image/FxImageManager.h"
#include "settings/StyleSelector.h"

namespace morvik::fx {

using namespace tilano;

namespace {

// False when the sheet does not parse.
template <class... Source>
bool InsertStyleSheet(const Source&... source) {
    const auto sheet = MakeRef<StyleSheet>();
    if (!sheet->ParseDocument(source...)) {
        return false;
    }
    StyleSelector::Instance().InsertStyleSheet(sheet);
    return true;
}

}

Ref<FxImageManager> FxHost::GetFxImageManager() {
    AutoLock lock(m_servicesMutex);
    if (!m_imageManager) {
        m_imageManager = MakeRef<FxImageManager>();
    }
    return m_imageManager;
}

void FxHost::ReleaseFxImageManager() {
    AutoLock lock(m_servicesMutex);
    const Ref<FxImageManager> manager = std::move(m_imageManager);
    lock.Unlock();
}

AssetManagerObject FxHost::OpenPackage(const String& apkPath) const {
    return GetAssetManagerFromApkPath(GetJavaContext(), apkPath);
}

void FxHost::PushStyleSheetFromFile(const String& path) {
    Post(Rule::RenderThread, [path] {
        if (!InsertStyleSheet(path)) {
            Debug::Trace(TraceLevel::Debug, "PushStyleSheetFromFile %s fail\n", path);
        }
    });
}

void FxHost::PushStyleSheetFromApk(const String& apkPath, const String& assetPath) {
    Post(Rule::RenderThread, [this, apkPath, assetPath] {
        if (!InsertStyleSheet(OpenPackage(apkPath), assetPath)) {
            Debug::Trace(TraceLevel::Debug, "PushStyleSheetFromApk(%s %s) fail\n", apkPath, assetPath);
        }
    });
}

void FxHost::PushStyleSheetFromAssetManager(const AssetManagerObject& assetManager, const String& assetPath) {
    Post(Rule::RenderThread, [assetManager, assetPath] {
        if (!InsertStyleSheet(assetManager, assetPath)) {
            Debug::Trace(TraceLevel::Debug, "PushStyleSheetFromAssetManager %p %s fail\n", assetManager.Get(),
                         assetPath);
        }
    });
}

}
