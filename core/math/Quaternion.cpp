/*
 * Builds the shortest turn between two directions without trigonometry. For unit vectors the cross
 * product has the length sin a and the dot product is cos a; (axis * sin a, 1 + cos a), once
 * normalized, is the quaternion of the turn by a.
 */
#include "core/math/Quaternion.h"

#include "core/diagnostics/Trace.h"

namespace morvik {

template <class T>
void QuaternionT<T>::BuildLookAt(Vector3T<T> from, Vector3T<T> to) {
    from.Normalize();
    to.Normalize();
    Vector3T<T> axis = from.CrossProduct(to);
    T real = from.DotProduct(to) + 1;
    if (!(axis.Length() > kEpsilon)) {
        Debug::Trace(TraceLevel::Error,
                     "[Quaternion::BuildLookAt]: Can't correctly build a quaternion since 'from' and 'to' are "
                     "co-linear. from = ( %f, %f, %f ); to = ( %f, %f, %f )\n",
                     from.x, from.y, from.z, to.x, to.y, to.z);
        if (from.DotProduct(to) < 0) {  // opposite: half a turn about any axis across them
            // The helper axis must not be parallel to `from`: with |x| below 0.5 the x axis is far
            // enough away, otherwise the y axis is.
            axis = from.CrossProduct(std::abs(from.x) < 0.5f ? Vector3T<T>{1, 0, 0} : Vector3T<T>{0, 1, 0});
            real = 0;
        }
    }
    *this = {axis.x, axis.y, axis.z, real};
    // Equal directions arrive as (0, 0, 0, 2) and become the identity.
    Normalize();
}

template struct QuaternionT<RealFloat>;

}
