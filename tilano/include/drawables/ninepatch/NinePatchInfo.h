#pragma once

#include "content/Asset.h"
#include "content/Library.h"
#include "core/math/Vector2.h"

namespace morvik::tilano {

// Says how a picture is cut for resizing. In the library its ID is that of the texture it describes.
// Filled before it is shared, and only read afterwards.
class NinePatchInfo : public Asset<> {
public:
    NinePatchInfo();
    // All but the ID.
    NinePatchInfo(const NinePatchInfo& other);

    // The spans of columns and of rows that stretch, each as (start, length) in texels, in ascending order.
    ListProperty<Vector2I> NinePatchPairX;
    ListProperty<Vector2I> NinePatchPairY;
    RectangleProperty ContentMargin;  // how far the content lies inside each edge, in texels

    // One that is not valid describes no nine-patch.
    bool IsValid() const { return !NinePatchPairX.Value().empty() && !NinePatchPairY.Value().empty(); }
    // 31 bits from the spans and the margin.
    uint32_t GetHash() const;

    bool Load(Deserializer& in) override;

private:
    void RegisterNinePatchProperties();
};

// Never collected: sprites copy an info when they get its texture, so nobody holds it between two of them.
class NinePatchInfoLibrary final : public Library<NinePatchInfo> {
public:
    NinePatchInfoLibrary() : Library("NinePatchInfoLibrary") {}

    void GarbageCollection(bool /*collectSources*/) override {}
};

}
