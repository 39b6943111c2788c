/*
 * Creates render items and sprite objects, asking the class factory for the classes by hashed
 * name.
 */
#include "graphics/RenderObject.h"

#include "core/registry/ClassFactory.h"

namespace morvik::tilano {

RenderItem::RenderItem(PrimitiveType primitive)
    : vertexData(ClassFactory::Instance().Create<VertexData>(NameHash("VertexData"))) {
    // The factory must have supplied a VertexData, as it is used at once.
    vertexData->primitive = primitive;
}

// Null when the factory makes no object.
Ref<SpriteRenderObject> SpriteRenderObject::Create(PrimitiveType primitive) {
    const auto object = ClassFactory::Instance().Create<SpriteRenderObject>(NameHash("SpriteRenderObject"));
    if (object) {
        object->item = MakeRef<RenderItem>(primitive);
    }
    return object;
}

}
