#pragma once

#include "core/math/Matrix4.h"
#include "core/math/Vector2.h"

namespace morvik {

// Where the matrix takes a point, after the perspective division.
constexpr Vector2 Project(const Matrix4& matrix, const Vector3& point) {
    const Vector4 moved = matrix * Vector4{point.x, point.y, point.z, 1};
    return {moved.x / moved.w, moved.y / moved.w};
}

}
