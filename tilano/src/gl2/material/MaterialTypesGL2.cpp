/*
 * Fills a class factory with the GLES2 classes, so that code asking for a material type by its
 * neutral name gets the GL one. The block catalogue drives the registrar, which is visited with
 * block types as template arguments and holds nothing but the factory.
 */
#include "gl2/material/MaterialTypesGL2.h"

#include "gl2/material/MaterialConfigGL2.h"
#include "gl2/material/MaterialGL2.h"
#include "gl2/material/blocks/BoneTransformGL2.h"
#include "gl2/material/blocks/ColorBlocksGL2.h"
#include "gl2/material/blocks/ExpressionBlocksGL2.h"
#include "gl2/material/blocks/MaterialBlockGL2.h"
#include "gl2/material/blocks/TextureSlotGL2.h"
#include "gl2/material/blocks/VariableBlocksGL2.h"
#include "material/blocks/BlockCatalog.h"

namespace morvik::tilano {
namespace {

struct BlockRegistrarGL2 {
    // A texture slot is built on its own GL class, yet registered under the name of the neutral
    // Block.
    template <typename Block>
    void Visit() {
        using Base = std::conditional_t<std::is_same_v<Block, MaterialTextureSlot>, TextureSlotGL2, Block>;
        // Decided at compile time: a type that writes no GLSL gets no entry here.
        if constexpr (WritesGLSL<Base>) {
            factory.AddType<MaterialBlockGL2<Base>>(Block::Name().Registered());
        }
    }

    IClassFactory& factory;
};

}

void RegisterMaterialTypesGL2(IClassFactory& factory) {
    factory.AddType<MaterialGL2>(u"Material");
    factory.AddType<MaterialConfigGL2>(u"MaterialConfig");
    BlockRegistrarGL2 registrar{factory};
    BlockCatalog<BlockRegistrarGL2>::Visit(registrar);
}

}
