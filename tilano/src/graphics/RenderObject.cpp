#include "graphics/RenderObject.h"

#include "core/registry/ClassFactory.h"

namespace morvik::tilano {

RenderItem::RenderItem(PrimitiveType primitive)
    : vertexData(ClassFactory::Instance().Create<VertexData>(NameHash("VertexData"))) {
    vertexData->primitive = primitive;
}

}
