/*
 * Prints math values through Format with eight decimals, padded to twelve characters, so columns
 * stay aligned while sign and whole part take at most three.
 */
#include "core/text/ToString.h"

namespace morvik {

String ToString(RealFloat value) {
    return Format(u"%12.8f", value);
}

String ToString(const Vector3& vector) {
    return Format(u"Vector3:(%12.8f, %12.8f, %12.8f)", vector.x, vector.y, vector.z);
}

String ToString(const Quaternion& quaternion) {
    return Format(u"Quaternion:(%12.8f, %12.8f, %12.8f, %12.8f)", quaternion.x, quaternion.y, quaternion.z,
                  quaternion.w);
}

String ToString(const Matrix3& matrix) {
    String text;
    for (size_t line = 0; line < 3; ++line) {
        text += Format(u"\nMatrix3:(%12.8f, %12.8f, %12.8f)", matrix[line], matrix[line + 3], matrix[line + 6]);
    }
    return text;
}

String ToString(const Matrix4& matrix) {
    String text;
    for (size_t line = 0; line < 4; ++line) {
        text += Format(u"\nMatrix4:(%12.8f, %12.8f, %12.8f, %12.8f)", matrix[line], matrix[line + 4], matrix[line + 8],
                       matrix[line + 12]);
    }
    return text;
}

}
