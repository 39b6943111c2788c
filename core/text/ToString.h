#pragma once

#include "core/math/Matrix3.h"
#include "core/math/Matrix4.h"
#include "core/math/Quaternion.h"
#include "core/math/Vector3.h"
#include "core/text/StringEncoded.h"

// Math values for traces, in columns that line up. Each line of a matrix begins with a line feed.

namespace morvik {

String ToString(RealFloat value);
String ToString(const Vector3& vector);
String ToString(const Quaternion& quaternion);
String ToString(const Matrix3& matrix);
String ToString(const Matrix4& matrix);

}
