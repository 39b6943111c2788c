#pragma once

#include "core/containers/List.h"
#include "core/math/Color.h"
#include "core/math/Vector2.h"
#include "core/math/Vector3.h"
#include "core/memory/Referenced.h"

namespace morvik::tilano {

enum class PrimitiveType { None, Triangles, TriangleFan, TriangleStrip, IndexedTriangles };

// The geometry of a render item, drawn straight from these lists. Those that its shader policy reads have an entry
// for each position. Made by the class name "VertexData".
class VertexData : public Referenced {
public:
    virtual bool EnableVBO() const { return false; }
    // For a shader policy, once that has pointed its attributes at the lists.
    virtual void Draw() const {}

    List<Vector3> positions;
    List<Vector2> uvs;
    List<Color> colors;
    List<uint16_t> indices;
    PrimitiveType primitive = PrimitiveType::None;
};

}
