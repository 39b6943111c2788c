/*
 * Gives a sized, otherwise empty transform node its scaling, layout and selection behaviour.
 */
#include "scene/Null.h"

namespace morvik::tilano {

void Null::SetScaleViaSize(int width, int height) {
    const SizeI size = GetSize();
    // The cast avoids integer division: width 50 on a size of 200 gives 0.25.
    Scale.SetX(static_cast<RealFloat>(width) / size.width);
    Scale.SetY(static_cast<RealFloat>(height) / size.height);
}

Vector3 Null::GetBaseSize() const {
    return ScaledSize(GetSize());
}

void Null::SetLayoutSizeOffsetOverride(const Vector3& offset) {
    TransformNode::SetLayoutSizeOffsetOverride(offset);
    // Comes after the base class has taken the offset, so the scale is calculated from the new
    // one.
    SetLayoutScale(CalculateLayoutScale());
}

void Null::InternalSelect(GraphicsDevice& device) {
    SelectRectangle(device, GetSize());
}

void Null::Emit(MemoryTracer* tracer) {
    TransformNode::Emit(tracer);
    tracer->EmitTag(u"Null");
}

}
