#pragma once

#include "content/AssetFile.h"
#include "core/io/FileMapStream.h"
#include "jni/WeakRef.h"

namespace morvik {

class IAssetFileMapStream : public IFileMapStream {
public:
    // Comes before Open. The manager is not kept alive.
    virtual void SetAssetManager(const tilano::AssetManagerObject& assetManager) = 0;
};

// An asset of a package. It cannot seek, and its position stays 0 while it is read. An empty one cannot be opened.
class AssetFileMapStream final : public IAssetFileMapStream {
public:
    ~AssetFileMapStream() override;

    void SetAssetManager(const tilano::AssetManagerObject& assetManager) override;
    bool Open(const String& path) override;
    const uint8_t* GetBuffer() const override;

    using Stream::Read;
    uint32_t Read(void* destination, uint32_t count) override;
    bool Seek(int64_t offset, SeekOrigin origin) override;
    void Close() override;

private:
    jni::WeakRef<tilano::AssetManagerObject> m_assetManager;
    tilano::OwnedAsset m_asset;
};

// A closed stream.
ScopedPointer<IAssetFileMapStream> CreateAssetFileMapStream();

}
