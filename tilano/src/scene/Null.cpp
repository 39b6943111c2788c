#include "scene/Null.h"

#include "graphics/GraphicsDevice.h"

namespace morvik::tilano {

void Null::SetScaleViaSize(int width, int height) {
    const SizeI size = GetSize();
    Scale.SetX(static_cast<RealFloat>(width) / size.width);
    Scale.SetY(static_cast<RealFloat>(height) / size.height);
}

Vector3 Null::GetBaseSize() const {
    const SizeI size = GetSize();
    return {Scale.GetX() * size.width, Scale.GetY() * size.height, 1};
}

void Null::SetLayoutSizeOffsetOverride(const Vector3& offset) {
    TransformNode::SetLayoutSizeOffsetOverride(offset);
    SetLayoutScale(CalculateLayoutScale());
}

void Null::InternalSelect(GraphicsDevice& device) {
    Vector2 point;
    RealFloat depth = 0;
    if (IsSelect(device, GetSize(), point, depth)) {
        device.PushSelected(this, point, depth);
    }
}

void Null::Emit(MemoryTracer* tracer) {
    TransformNode::Emit(tracer);
    tracer->EmitTag(u"Null");
}

}
