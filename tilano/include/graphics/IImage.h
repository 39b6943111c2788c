#pragma once

#include "core/math/Matrix3.h"
#include "core/math/Size.h"
#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"
#include "core/text/StringEncoded.h"
#include "core/threads/Future.h"

namespace morvik::tilano {

class Texture;

// How a stored picture must be turned to stand upright, in EXIF's numbers. Any other number counts as upright.
enum class ImageOrientation : int {
    Unknown = 0,
    Upright = 1,
    Rotate180 = 3,
    RotateClockwise = 6,
    RotateCounterClockwise = 8,
};

// A wish: bitmaps are always scaled with filtering.
enum class ScaleFilter {
    Nearest = 0,
    Linear = 1,
};

// A decoded picture. It has a physical size, as it is stored, and a display size, as it stands upright.
// It does not change once it is made, so any thread may read it.
class IImage : public Referenced {
public:
    using Size = SizeT<unsigned>;
    // Holds null after a failure.
    using FutureImage = Ref<Future<Ref<const IImage>>>;

    // Decodes on the calling thread.
    static FutureImage Open(const String& path);
    // The smallest power of two that is not below the value; 0 for 0 and above 2^31.
    static unsigned NextPowerTwo(unsigned value);
    // By which pictures are told apart, so it must not be one that likely pictures share.
    static uint64_t HashPixels(const void* bytes, size_t length);
    static constexpr uint64_t kNoHash = 0x7fffffff;

    // A new image of that physical size, with the same orientation.
    virtual FutureImage Rescale(const Size& size, ScaleFilter filter) const = 0;
    // A new texture that shows the picture upright, or null.
    virtual Ref<Texture> GetTexture() const = 0;
    // Of the stored bytes; kNoHash when there are none to read.
    virtual uint64_t GetHash() const = 0;
    // The picture as it looks before black: itself, unless it may have transparent parts. Null on failure.
    virtual Ref<const IImage> MakeOpaque() const = 0;

    const Size& GetPhysicalSize() const { return m_size; }
    unsigned GetBytesPerPixel() const { return m_bytesPerPixel; }
    Size ToDisplayDimensions(const Size& physical) const;
    Size ToPhysicalDimensions(const Size& display) const;
    // From texture coordinates of the upright picture to those of the stored one.
    const Matrix3& GetUVTransform() const { return m_uvTransform; }

    // From stored pixels to upright pixels; for an upright picture it only moves the centre to the origin.
    static Matrix3 ComputeWHTransform(ImageOrientation orientation, const Size& size);
    static Matrix3 ComputeUVTransform(const Matrix3& whTransform, const Size& size);

protected:
    // After the size or the orientation has changed.
    void UpdateTransforms();

    Size m_size;
    unsigned m_bytesPerPixel = 0;
    ImageOrientation m_orientation = ImageOrientation::Unknown;

private:
    Matrix3 m_whTransform;
    Matrix3 m_inverseWHTransform;
    Matrix3 m_uvTransform;
};

}
