/*
 * Computes how a stored picture turns into an upright one, for sizes and for texture coordinates.
 * UpdateTransforms derives three matrices from the orientation and the stored size, and the two
 * dimension methods use the first pair. Matrix products here apply from left to right.
 */
#include "graphics/IImage.h"

#include "graphics/Image.h"

#include "core/math/SaturatingCast.h"

#include <bit>
#include <cmath>
#include <numbers>

namespace morvik::tilano {
namespace {

Matrix3 Translation(RealFloat x, RealFloat y) {
    return {{1, 0, 0, 0, 1, 0, x, y, 1}};
}

Vector3 ToReal(const IImage::Size& size) {
    return {static_cast<RealFloat>(size.width), static_cast<RealFloat>(size.height), 0};
}

// Every orientation not named here, mirrored ones included, counts as no turn.
int ClockwiseQuarterTurns(ImageOrientation orientation) {
    switch (orientation) {
        case ImageOrientation::RotateClockwise:
            return 1;
        case ImageOrientation::Rotate180:
            return 2;
        case ImageOrientation::RotateCounterClockwise:
            return 3;
        default:
            return 0;
    }
}

IImage::Size TransformSize(const Matrix3& transform, const IImage::Size& size) {
    const Vector3 sides = transform * ToReal(size);  // a direction: the translation does not touch it
    // Adding a half before the cast rounds: a turn may give 29.99999 for a side of 30. A quarter
    // turn also leaves a side negative, hence abs.
    return {SaturatingCast<unsigned>(std::abs(sides.x) + 0.5f), SaturatingCast<unsigned>(std::abs(sides.y) + 0.5f)};
}

}

IImage::FutureImage IImage::Open(const String& path) {
    return Image::Open(path);
}

unsigned IImage::NextPowerTwo(unsigned value) {
    constexpr unsigned largestPower = 1u << 31;
    // 5 gives 8 and 8 stays 8. Above 2^31 the next power does not fit, and bit_ceil would be
    // undefined, so the answer is 0.
    return value == 0 || value > largestPower ? 0 : std::bit_ceil(value);
}

IImage::Size IImage::ToDisplayDimensions(const Size& physical) const {
    return TransformSize(m_whTransform, physical);
}

IImage::Size IImage::ToPhysicalDimensions(const Size& display) const {
    return TransformSize(m_inverseWHTransform, display);
}

Matrix3 IImage::ComputeWHTransform(ImageOrientation orientation, const Size& size) {
    const Vector3 half = ToReal(size) / 2;
    const Matrix3 toCenter = Translation(-half.x, -half.y);
    const int turns = ClockwiseQuarterTurns(orientation);
    if (turns == 0) {
        return toCenter;
    }
    Matrix3 rotation;
    rotation.SetRotation(static_cast<RealFloat>(-turns * std::numbers::pi / 2));
    const bool sidesSwap = turns % 2 == 1;
    // After an odd number of turns the sides have changed places: 40x30 is centred by (-20, -15),
    // turned, then moved by (15, 20) to fill 30x40.
    return toCenter * rotation * (sidesSwap ? Translation(half.y, half.x) : Translation(half.x, half.y));
}

Matrix3 IImage::ComputeUVTransform(const Matrix3& whTransform, const Size& size) {
    const Vector3 half = ToReal(size) / 2;
    const Matrix3 fromCenter = Translation(half.x, half.y) * whTransform;
    // Elements 6 and 7 hold the shift, so this strips it and leaves the bare turn, which is then
    // made about the middle of the unit square.
    const Matrix3 turnOnly = fromCenter * Translation(-fromCenter[6], -fromCenter[7]);
    const Matrix3 storedToUpright = Translation(-0.5f, -0.5f) * turnOnly * Translation(0.5f, 0.5f);

    Matrix3 uprightToStored;
    storedToUpright.GetInverse(uprightToStored);
    return uprightToStored;
}

// Must run again whenever the orientation or size changes. The first matrix comes first because
// the other two are built from it.
void IImage::UpdateTransforms() {
    m_whTransform = ComputeWHTransform(m_orientation, m_size);
    m_whTransform.GetInverse(m_inverseWHTransform);
    m_uvTransform = ComputeUVTransform(m_whTransform, m_size);
}

}
