/*
 * Presents one APK asset as a stream that can be read in pieces or as a whole buffer, but not
 * repositioned. SetAssetManager has to come before Open, which drops any earlier asset first. The
 * buffer belongs to the asset and is gone after Close.
 */
#include "content/AssetFileMapStream.h"

#include "android/asset_manager.h"
#include "core/diagnostics/Trace.h"

namespace morvik {

AssetFileMapStream::~AssetFileMapStream() {
    Close();
}

void AssetFileMapStream::SetAssetManager(const tilano::AssetManagerObject& assetManager) {
    Debug::Trace(TraceLevel::Debug, "[AssetFileMapStream] SetAssetManager, javaAssetManager=%p\n", assetManager.Get());
    m_assetManager.Set(assetManager.Get());
}

bool AssetFileMapStream::Open(const String& path) {
    Close();
    const tilano::AssetManagerObject assetManager = m_assetManager.Get();
    if (!assetManager) {
        Debug::Trace(TraceLevel::Error, "[AssetFileMapStream] Open, java AssetManager = NULL\n");
        return false;
    }
    if (path.empty()) {
        return false;
    }
    m_asset.reset(tilano::OpenAssetFile(assetManager, path));
    if (!m_asset) {
        Debug::Trace(TraceLevel::Debug,
                     "[AssetFileMapStream] open, OpenAssetFile() return NULL, %s may not exist, java AssetManager=%p\n",
                     path, assetManager.Get());
        return false;
    }
    const off_t length = AAsset_getLength(m_asset.get());
    // An empty asset counts as a failure too. The upper limit is tested on the wide type, before
    // the length is narrowed to 32 bits.
    if (length <= 0 || length > kMaxLength) {
        Close();
        return false;
    }
    m_length = static_cast<uint32_t>(length);
    m_canRead = true;
    return true;
}

const uint8_t* AssetFileMapStream::GetBuffer() const {
    if (!m_asset) {
        Debug::Trace(TraceLevel::Error, "[AssetFileMapStream] GetBuffer, m_asset = NULL\n");
        return nullptr;
    }
    const void* buffer = AAsset_getBuffer(m_asset.get());
    // Misalignment is only reported: an address such as 0x1002 is logged and still returned. Null
    // leaves no remainder, so a failed AAsset_getBuffer returns null without this message.
    if (reinterpret_cast<uintptr_t>(buffer) % alignof(uint32_t) != 0) {
        Debug::Trace(TraceLevel::Error,
                     "[AssetFileMapStream] GetBuffer, The apk is not alignment. "
                     "Please ensure alignment at 4-byte boundaries.\n");
    }
    return static_cast<const uint8_t*>(buffer);
}

uint32_t AssetFileMapStream::Read(void* destination, uint32_t count) {
    if (!m_asset) {
        Debug::Trace(TraceLevel::Error, "[AssetFileMapStream] Read, m_asset = NULL\n");
        return 0;
    }
    const int read = AAsset_read(m_asset.get(), destination, count);
    // A negative count is an error and closes the stream, so later reads fail as well. The caller
    // sees 0 both here and at the end of the asset.
    if (read < 0) {
        Close();
        return 0;
    }
    return static_cast<uint32_t>(read);
}

bool AssetFileMapStream::Seek(int64_t, SeekOrigin) {
    Debug::Trace(TraceLevel::Debug, "AssetFileMapStream not support Seek!\n");
    return false;
}

void AssetFileMapStream::Close() {
    if (m_asset) {
        Debug::Trace(TraceLevel::Debug, "[AssetFileMapStream] close, release m_asset=%p\n", m_asset.get());
        m_asset.reset();
    }
    Stream::Close();
}

// The new stream has no asset manager yet; set one before the first Open.
ScopedPointer<IAssetFileMapStream> CreateAssetFileMapStream() {
    return ScopedPointer<IAssetFileMapStream>(new AssetFileMapStream);
}

}
